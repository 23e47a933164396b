#include "ui/dialog/AnswerList.h"

#include "base/common/KStrBase.h"
#include "base/text/RichTags.h"
#include "engine/node/NineSlice.h"
#include "ui/common/Captions.h"
#include "ui/common/TextRuns.h"

#include <algorithm>

using namespace engine;
using namespace ServerTextNormalize;

static constexpr int kColumns = 2, kRowsInView = 3;
static constexpr float kGap = 4, kHighest = 98;

// --- An answer's encoding --------------------------------------------------------------------------------------------

/// Every byte beyond ASCII belongs to a pair, there are two pairs or more, and most of them end beyond ASCII: a
/// Vietnamese letter is mostly followed by a plain one.
static bool HasGbkPairs(std::string_view bytes) {
    int pairs = 0, highTrails = 0;
    for (size_t i = 0; i < bytes.size(); i++) {
        const uint8_t lead = bytes[i];
        if (lead < 128) continue;
        const uint8_t trail = ++i < bytes.size() ? bytes[i] : 0;
        if (lead == 128 || lead == 255 || trail < 64 || trail == 127 || trail == 255) return false;
        pairs++;
        highTrails += trail >= 128;
    }
    return pairs >= 2 && 2 * highTrails > pairs;
}

static int CountIdeographs(std::string_view utf8) {
    int count = 0;
    char32_t c;
    for (size_t cursor = 0; DecodeNextUtf8(utf8, cursor, c);)
        count += (c >= 0x3400 && c <= 0x4DBF) || (c >= 0x4E00 && c <= 0x9FFF) || (c >= 0xF900 && c <= 0xFAFF);
    return count;
}

/// Vietnamese may happen to be well-formed GBK, but then it has many more plain letters than ideographs.
static bool IsChinese(std::string_view bytes) {
    if (!HasGbkPairs(bytes)) return false;
    const std::string utf8 = ConvertGbkToUtf8(bytes);
    const int ideographs = IsValidUtf8(utf8) ? CountIdeographs(utf8) : 0;
    const auto letters =
        std::ranges::count_if(bytes, [](char c) { return (c >= 'a' && c <= 'z') || (c >= 'A' && c <= 'Z'); });
    return ideographs >= 2 && letters < 2 * ideographs;
}

std::string AnswerList::AnswerBytes(std::string_view answer) {
    answer = UpToZero(answer);
    const auto encoding = IsChinese(answer) ? ZqSourceEncoding::Gbk : ZqSourceEncoding::Tcvn3;
    const std::string bytes = NormalizeRichControlTags(ToTcvn3Bytes(answer, encoding));
    return bytes.empty() ? std::string(answer) : bytes;
}

// --- The list --------------------------------------------------------------------------------------------------------

static Node* MakeCell(Texture* picture, Size size, std::string_view answer) {
    constexpr float kMargin = 5;
    constexpr int kFontSize = 15;
    auto* const cell = NineSlice::create(picture);
    cell->setContentSize(size);
    cell->setAnchor({0, 0});
    auto* const text = TextRuns::create(size.width - 2 * kMargin, 1);
    text->AppendWrappedLegacyText(AnswerList::AnswerBytes(answer), TextColor::kYellow, kFontSize);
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
