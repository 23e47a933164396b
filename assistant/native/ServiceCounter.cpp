#include "assistant/native/ServiceCounter.h"

#include "assistant/ScreenPort.h"
#include "assistant/nav/KScenePlaceCVN.h"
#include "core/npc/KNpc.h"
#include "core/player/KPlayer.h"

#include <algorithm>

namespace native {

static int ScoreOf(std::string_view answer, ServicePoint point, LogisticServiceKind kind) {
    constexpr int kFits = 10, kAnyShop = 5;
    const auto says = [answer](std::initializer_list<std::string_view> words) {
        return ContainsAnyKeyword(answer, words);
    };
    if (IsCancelAnswer(answer)) return 0;
    if (kind == LogisticServiceKind::Storage) return says({"ruong", "kho", "cat do", "gui do"}) ? kFits : 0;

    const int base = says({"mua ban", "cua hang", "giao dich"}) ? kAnyShop : 0;
    const bool isGroceries = says({"tap hoa"}), isRepair = says({"sua do", "sua chua"});
    if (point == ServicePoint::Pharmacy)
        return isGroceries ? 0 : says({"thuoc", "duoc pham", "duoc phong"}) ? kFits : base;
    if (point != ServicePoint::Groceries) return base;
    if (kind == LogisticServiceKind::Repair) return isRepair ? kFits : 0;
    return isRepair ? 0 : isGroceries ? kFits : base;
}

std::optional<int> ChooseServiceAnswer(Answers answers, ServicePoint point, LogisticServiceKind kind) {
    std::vector<int> scores;
    for (const std::string& answer : answers) scores.push_back(ScoreOf(answer, point, kind));
    const auto best = std::ranges::max_element(scores);
    if (best == scores.end() || *best == 0 || std::ranges::count(scores, *best) > 1) return {};
    return best - scores.begin();
}

static void CloseWithBag(ServiceWindow window) {
    if (!g_pScreen->CheckOpenUI(window)) return;
    g_pScreen->CloseOpenUI(window);
    g_pScreen->CloseShopUI();
}

void CloseShopWindows() {
    CloseWithBag(ServiceWindow::NpcShop);
    CloseWithBag(ServiceWindow::DynamicShop);
}

void CloseStoreBox() { CloseWithBag(ServiceWindow::StoreBox); }

/// Who was last spoken to stands there.
static bool TalksWith(ServicePoint point) {
    const auto place = g_ScenePlaceVN.Graph().PlaceOf(point);
    const KNpc* const partner = FindNpc(ClientPlayer().m_nLastSelectedNpc);
    return place && partner && partner->m_dwServerId && IsWithin(partner->GetMpsPos(), *place, kNear);
}

std::string_view ServiceCounter::Text() const {
    switch (m_wish.point) {
        case ServicePoint::Pharmacy: return "Dược Phòng: bổ sung thuốc";
        case ServicePoint::Groceries: return "Tạp Hóa: xử lý hậu cần";
        default: return "";
    }
}

ServiceCounter::Progress ServiceCounter::CountFailure() {
    constexpr int kMostFailures = 3;
    return ++m_failures >= kMostFailures ? Progress::GivenUp : Progress::Waiting;
}

/// Somebody else's shop is closed.
bool ServiceCounter::IsWindowOpen() {
    if (m_wish.kind == LogisticServiceKind::Storage) return g_pScreen->CheckOpenUI(ServiceWindow::StoreBox);
    if (!g_pScreen->IsShopWindowOpen()) return false;
    if (TalksWith(m_wish.point)) return true;
    CloseShopWindows();
    m_wish.menuAnswered = false;
    return false;
}

ServiceCounter::Progress ServiceCounter::Answer(Answers answers) {
    m_wish.time = {};
    if (const auto index = ChooseServiceAnswer(answers, m_wish.point, m_wish.kind)) {
        GiveAnswer(*index);
        m_wish.menuAnswered = true;
        return Progress::Waiting;
    }
    g_pScreen->CloseOpenUI(ServiceWindow::NpcDialog);
    return CountFailure() == Progress::GivenUp ? Progress::NotOffered : Progress::Waiting;
}

ServiceCounter::Progress ServiceCounter::EnsureLogisticServiceContext(ServicePoint point, LogisticServiceKind kind,
                                                                      Question& question, Pause& pause) {
    constexpr auto kLongestWay = 90s, kLongestAttempt = 12s;
    if (point != m_wish.point || kind != m_wish.kind) {
        g_pScreen->CloseOpenUI(ServiceWindow::NpcDialog);
        CloseShopWindows();
        CloseStoreBox();
        m_wish = {point, kind};
        m_failures = 0;
        question.Dismiss();
    }
    if (IsWindowOpen()) return Progress::Open;

    if (m_wish.way >= kLongestWay) return Progress::GivenUp;
    if (m_wish.time >= kLongestAttempt) {
        if (CountFailure() == Progress::GivenUp) return Progress::GivenUp;
        m_wish = {point, kind};
        question.Dismiss();
    }
    pause.For(m_wish.menuAnswered ? 0.5s : 0.8s);
    if (m_wish.menuAnswered) return Progress::Waiting;

    if (g_pScreen->CheckOpenUI(ServiceWindow::NpcDialog) && TalksWith(point) && question.IsNew())
        return Answer(question.Take());
    m_wish.isOnTheWay = g_ScenePlaceVN.RunningToPos(point);
    if (!m_wish.isOnTheWay) g_ScenePlaceVN.ClickToNpc(point);
    return Progress::Waiting;
}

}  // namespace native
