/*
 * Lays answers out as a grid of two columns in a scrolling list and reports the tapped one by its
 * index. Texts are made first, since the tallest in a row sets its height; the heights size the
 * list, and only then are the rows filled. A tap arrives from RowList as a row and a point, from
 * which the cell is found.
 */
#include "ui/dialog/AnswerList.h"

#include "engine/node/NineSlice.h"
#include "ui/common/Captions.h"
#include "ui/common/ScriptText.h"
#include "ui/common/TextRuns.h"

#include <algorithm>
#include <ranges>

using namespace engine;

static constexpr int kColumns = 2, kRowsInView = 3;
static constexpr float kGap = 4, kHighest = 98, kMargin = 5;

static Node* MakeText(std::string_view answer, float width) {
    constexpr int kFontSize = 15;
    auto* const text = TextRuns::create(width, 1);
    text->AppendScriptText(ScriptText(answer), TextColor::kYellow, kFontSize);
    return text;
}

static Node* MakeCell(Texture* picture, Size size, Node* text) {
    auto* const cell = NineSlice::create(picture);
    cell->setContentSize(size);
    cell->setAnchor({0, 0});
    text->setPosition(kMargin, (size.height - text->contentSize().height) / 2);
    cell->add(text);
    return cell;
}

AnswerList* AnswerList::create(std::span<const std::string> answers, float width, OnAnswer onAnswer) {
    return make<AnswerList>(answers, width, std::move(onAnswer));
}

bool AnswerList::init(std::span<const std::string> answers, float width, OnAnswer onAnswer) {
    Texture* const picture = textures().load("ui/textbg.png");
    if (!picture || answers.empty()) return false;
    const float cellWidth = (width - kGap) / kColumns;
    const int answerCount = std::ssize(answers);
    std::vector<Node*> texts;
    // Rounded up, so five answers make three rows. The picture's height sets the minimum.
    std::vector<float> heights((answerCount + 1) / kColumns, 1.12f * picture->size().height);
    for (int index = 0; index < answerCount; index++) {
        texts.push_back(MakeText(answers[index], cellWidth - 2 * kMargin));
        float& height = heights[index / kColumns];
        height = std::max(height, texts.back()->contentSize().height);
    }
    // Starts below zero because each row adds a gap and the last needs none: three rows of 30 give
    // 98.
    float inView = -kGap;
    for (const float height : heights | std::views::take(kRowsInView)) inView += height + kGap;
    if (!RowList::init({width, std::min(inView, kHighest)}, kGap)) return false;
    setAnchor({0, 0});

    for (int index = 0; index < answerCount; index++) {
        const int column = index % kColumns;
        const float height = heights[index / kColumns];
        // The first cell of a row creates it, so row() below finds it for both columns.
        if (column == 0) AddRow(height);
        Node* const cell = MakeCell(picture, {cellWidth, height}, texts[index]);
        cell->setName("answer_" + std::to_string(index));
        cell->setPosition((cellWidth + kGap) * column, 0);
        // The tag is the index plus one, which the tap handler takes off again.
        row(index / kColumns)->add(cell, 1, index + 1);
    }
    OnTap([this, onAnswer = std::move(onAnswer)](int tapped, Vec2 point) {
        // Cells are children of the row, so their bounds and the point share one space. A tap in
        // the gap between them answers nothing.
        for (Node* const cell : row(tapped)->children())
            if (cell->bounds().contains(point)) return onAnswer(cell->tag() - 1, *cell);
    });
    return true;
}
