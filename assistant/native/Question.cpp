#include "assistant/native/Question.h"

#include "assistant/MatchName.h"
#include "assistant/ScreenPort.h"
#include "core/shell/KCoreShell.h"
#include "core/shell/OperationKind.h"

#include <algorithm>
#include <ranges>
#include <utility>

namespace native {

void Question::Observe(const KUiQuestionAndAnswer& dialog) {
    m_answers.clear();
    for (const std::string& answer : dialog.answers | std::views::take(kMostAnswers))
        m_answers.push_back(NormalizeMatchName(answer));
    m_isNew = true;
}

Answers Question::Take() { return std::exchange(m_isNew, false) ? Answers(m_answers) : Answers(); }

void GiveAnswer(int index) {
    g_pScreen->CloseOpenUI(ServiceWindow::NpcDialog);
    g_pCoreShell->OperationRequest(OperationKind::SelectMenuOption{index});
}

bool IsCancelAnswer(std::string_view answer) {
    return IsAnyKeyword(answer, {"huy", "dong", "thoat", "khong"}) ||
           ContainsAnyKeyword(answer, {"ket thuc", "bo qua"});
}

bool ContainsAnyKeyword(std::string_view answer, std::initializer_list<std::string_view> keywords) {
    return std::ranges::any_of(keywords, [answer](std::string_view word) { return ContainsFolded(answer, word); });
}

bool IsAnyKeyword(std::string_view answer, std::initializer_list<std::string_view> keywords) {
    return std::ranges::count(keywords, answer) > 0;
}

}  // namespace native
