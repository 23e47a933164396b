/*
 * Stretches a bar by the share of the duration that has passed on the game's clock. init takes
 * over the duration and whether to repeat, addDialogData makes the bar and notes the start, and
 * update does the rest. Updating is switched on last and only if the bar exists, so update may use
 * m_bar untested.
 */
#include "ui/role/KuiProgressbar.h"

#include "base/common/KStrBase.h"
#include "base/text/Translate.h"
#include "core/changes/NoticeChanges.h"
#include "core/shell/GameDataKind.h"
#include "core/shell/KCoreShell.h"
#include "core/shell/OperationKind.h"
#include "ui/common/Captions.h"

#include <algorithm>

using namespace engine;

static constexpr std::string_view kFrame = "\\Spr\\Ui3\\progressbar\\progressbar_back.spr",
                                  kBar = "\\Spr\\Ui3\\progressbar\\progressbar_bit.spr";
static constexpr Vec2 kBarCorner{10, 7};
static constexpr float kTitleBelowTop = 15;
static constexpr int kUsualSeconds = 10;

// The caller must have made sure that there is a core.
static int GameSeconds() { return g_pCoreShell->GetGameData(GameDataKind::GameTimeSeconds{}); }

KuiProgressbar* KuiProgressbar::create(const KUiJinDuTiaoInfo& info, OnClose onClose) {
    return make<KuiProgressbar>(info, std::move(onClose));
}

bool KuiProgressbar::init(const KUiJinDuTiaoInfo& info, OnClose onClose) {
    if (!GameWindow::init(SprPicture(kFrame), {}, std::move(onClose))) return false;
    // A duration below 1 becomes 10, which also keeps the divisor in update above zero.
    m_duration = info.seconds < 1 ? kUsualSeconds : info.seconds;
    m_repeats = g_Atoi(info.repeat) == 1;
    if (g_pCoreShell) addDialogData(info.title);
    return true;
}

void KuiProgressbar::addDialogData(std::string_view title) {
    m_bar = SprPicture(kBar);
    if (!m_bar) return;
    // Anchored at its lower left corner, the bar grows to the right when it is scaled.
    m_bar->setAnchor({0, 0});
    m_bar->setPosition(kBarCorner);
    m_bar->setScale(0, 1);
    frame().add(m_bar, 0, "progress");
    AddCaption(frame(), {.name = "progress title",
                         .place = {frameSize().width / 2, frameSize().height - kTitleBelowTop},
                         .color = TextColor::kYellow,
                         .text = translate(title),
                         .box = {128, 24}});
    m_start = GameSeconds();
    setUpdating(true);
}

/// When the clock has gone back, the time begins anew.
void KuiProgressbar::update(Seconds) {
    if (!g_pCoreShell) return;
    const int now = GameSeconds();
    // If the clock falls from 100 to 40, the start becomes 40 and the elapsed time 0, not
    // negative.
    m_start = std::min(m_start, now);
    const int elapsed = now - m_start;
    // The cast matters: 3 of 10 seconds give 0.3, where whole numbers would give 0 until the end.
    if (elapsed < m_duration) return m_bar->setScale(float(elapsed) / m_duration, 1);

    g_pCoreShell->OperationRequest(OperationKind::ProgressBarFinished{});
    m_start = now;
    m_bar->setScale(0, 1);
    // Closing comes after the last use of the members.
    if (!m_repeats) buttonCallBackFunc();
}

bool KuiProgressbar::touchBegan(const Touch&) {
    buttonCallBackFunc();
    return true;
}
