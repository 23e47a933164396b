#include "ui/dialog/AnswerList.h"

#include "engine/node/NineSlice.h"
#include "ui/common/Captions.h"
#include "ui/common/ScriptText.h"
#include "ui/common/TextRuns.h"

#include <algorithm>

using namespace engine;

static constexpr int kColumns = 2, kRowsInView = 3;
static constexpr float kGap = 4, kHighest = 98;

// --- The list --------------------------------------------------------------------------------------------------------

static Node* MakeCell(Texture* picture, Size size, std::string_view answer) {
    constexpr float kMargin = 5;
    constexpr int kFontSize = 15;
    auto* const cell = NineSlice::create(picture);
    cell->setContentSize(size);
    cell->setAnchor({0, 0});
    auto* const text = TextRuns::create(size.width - 2 * kMargin, 1);
    text->AppendScriptText(ScriptText(answer), TextColor::kYellow, kFontSize);
    text->setPosition(kMargin, std::max((size.height - text->contentSize().height) / 2, 0.f));
    cell->add(text);
    return cell;
}

AnswerList* AnswerList::create(std::span<const std::string> answers, float width, OnAnswer onAnswer) {
    return make<AnswerList>(answers, width, std::move(onAnswer));
}

bool AnswerList::init(std::span<const std::string> answers, float width, OnAnswer onAnswer) {
    Texture* const picture = textures().load("ui/textbg.png");
    if (!picture || answers.empty()) return false;
    const Size cellSize{(width - kGap) / kColumns, 1.12f * picture->size().height};
    const int answerCount = std::ssize(answers), inView = std::min((answerCount + 1) / kColumns, kRowsInView);
    if (!RowList::init({width, std::min(inView * (cellSize.height + kGap) - kGap, kHighest)}, kGap)) return false;
    setAnchor({0, 0});

    for (int index = 0; index < answerCount; index++) {
        const int column = index % kColumns;
        if (column == 0) AddRow(cellSize.height);
        Node* const cell = MakeCell(picture, cellSize, answers[index]);
        cell->setName("answer_" + std::to_string(index));
        cell->setPosition((cellSize.width + kGap) * column, 0);
        row(index / kColumns)->add(cell, 1, index + 1);
    }
    OnTap([this, onAnswer = std::move(onAnswer)](int tapped, Vec2 point) {
        for (Node* const cell : row(tapped)->children())
            if (cell->bounds().contains(point)) return onAnswer(cell->tag() - 1, *cell);
    });
    return true;
}
