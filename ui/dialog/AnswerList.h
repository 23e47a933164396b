#pragma once

#include "ui/common/RowList.h"

#include <functional>
#include <span>
#include <string>
#include <string_view>

/// The answers to a question, two in a row; with many it scrolls. It stands on its lower left corner. Its cells are named
/// "answer_0", "answer_1" and so on.
class AnswerList : public RowList {
public:
    using OnAnswer = std::function<void(int index, engine::Node& cell)>;

    /// Null without answers, and without the cells' picture.
    static AnswerList* create(std::span<const std::string> answers, float width, OnAnswer onAnswer);
    bool init(std::span<const std::string> answers, float width, OnAnswer onAnswer);
};
