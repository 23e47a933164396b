#pragma once

#include <initializer_list>
#include <span>
#include <string>
#include <string_view>
#include <vector>

struct KUiQuestionAndAnswer;

namespace native {

using Answers = std::span<const std::string>;  ///< folded
inline constexpr int kMostAnswers = 16;        ///< of a question; the rest are never chosen

/// The last question that somebody has asked the player. It is looked at once.
class Question {
public:
    void Observe(const KUiQuestionAndAnswer&);
    bool IsNew() const { return m_isNew; }
    void Dismiss() { m_isNew = false; }
    Answers Take();  ///< none unless it is new; they hold until the next question

private:
    std::vector<std::string> m_answers;
    bool m_isNew = false;
};

void GiveAnswer(int index);  ///< closes the question's window

// Of folded texts.
bool IsCancelAnswer(std::string_view answer);
bool ContainsAnyKeyword(std::string_view answer, std::initializer_list<std::string_view> keywords);
bool IsAnyKeyword(std::string_view answer, std::initializer_list<std::string_view> keywords);

}  // namespace native
