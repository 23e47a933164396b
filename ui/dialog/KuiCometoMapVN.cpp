#include "ui/dialog/KuiCometoMapVN.h"

#include "core/shell/KCoreShell.h"
#include "ui/common/Buttons.h"
#include "ui/dialog/BattlePanel.h"
#include "ui/dialog/BattleReportPage.h"
#include "ui/dialog/HiddenPages.h"
#include "ui/dialog/RankingPage.h"

using namespace engine;
using enum ActivityPage;

static constexpr std::string_view kFrame = "\\ui\\spr\\bxh.spr",
                                  kOlderFrame = "\\spr\\Ui3\\activityguide\\activityguideui.spr",
                                  kClose = "\\ui\\task\\btn_cancel_small.spr";
static constexpr float kCloseScale = 1.3f, kCloseAboveBottom = 13;
static constexpr Seconds kReportInterval{0.2f};

KuiCometoMapVN* KuiCometoMapVN::create(OnClose onClose) { return make<KuiCometoMapVN>(false, std::move(onClose)); }

KuiCometoMapVN* KuiCometoMapVN::createTongKim(OnClose onClose) {
    return make<KuiCometoMapVN>(true, std::move(onClose));
}

bool KuiCometoMapVN::init(bool campBattleMode, OnClose onClose) {
    setUpdating(true);
    return campBattleMode ? InitBattle(std::move(onClose)) : InitRankings(std::move(onClose));
}

bool KuiCometoMapVN::InitRankings(OnClose onClose) {
    Sprite* const picture = SprPicture(kFrame);
    const WindowStyle style{.claims = Claims::Everything, .dragBy = DragBy::Frame};
    if (!GameWindow::init(picture ? picture : SprPicture(kOlderFrame), style, std::move(onClose))) return false;
    setName("ranking window");
    if (g_pCoreShell) addDialogData();
    if (AddClose()) AddPageButtons();
    return true;
}

/// Without the first page's background there is no page at all.
void KuiCometoMapVN::addDialogData() {
    Node* const rewards = OnlineRewardPage::create(frameSize());
    if (!rewards) return;
    AddPage(GetOnline, rewards);
    AddPage(Teleport, MakeRecommendedMapsPage(frameSize()));
    AddPage(EventAnnounce, MakeEventPage());
    AddPage(TopServer, RankingPage::create(store()));
    store().ArrangeDefaultData();

    Node* const battle = Node::create();
    if (Node* const background = AddPageBackground(*battle)) {
        background->setColor({0, 30, 19});
        background->setOpacity(200);
    }
    if (KIniFile layout; LoadBattleLayout(layout))
        battle->add(m_report = BattleReportPage::create(layout, frameSize()));
    AddPage(WarReport, battle);
    ShowPage(GetOnline);
}

bool KuiCometoMapVN::InitBattle(OnClose onClose) {
    KIniFile layout;
    LoadBattleLayout(layout);
    m_battlePanel = BattlePanel::create(layout);
    if (!GameWindow::init(m_battlePanel, {.claims = Claims::Everything}, std::move(onClose))) return false;
    setName("battle window");
    m_battlePanel->updateTongKimViewport();
    if (g_pCoreShell) AddPage(WarReport, m_report = BattleReportPage::create(layout, frameSize()));
    ShowPage(WarReport);
    AddClose();
    return true;
}

bool KuiCometoMapVN::AddClose() {
    MenuItem* const button =
        SprButton(kClose, [this](MenuItem&) { buttonCallBackFunc(); }, {.normal = 0, .pressed = 0, .disabled = -1});
    if (!AddButton(button, {frameSize().width / 2, kCloseAboveBottom})) return false;
    button->setName("close");
    button->setScale(kCloseScale);
    return true;
}

void KuiCometoMapVN::update(Seconds time) {
    if (m_battlePanel) {
        if (m_battlePanel->updateTongKimViewport()) m_dragging = false;
        if ((m_refreshAccum += time) < kReportInterval) return;
        m_refreshAccum = {};
    }
    if (m_report && g_pCoreShell && CurrentPage() == WarReport) m_report->Refresh();
}

bool KuiCometoMapVN::touchBegan(const Touch& touch) {
    m_dragging = m_battlePanel && m_battlePanel->hit(touch.point);
    return GameWindow::touchBegan(touch);
}

void KuiCometoMapVN::touchMoved(const Touch& touch) {
    if (m_dragging)
        m_battlePanel->MoveBy(touch.delta());
    else
        GameWindow::touchMoved(touch);
}
