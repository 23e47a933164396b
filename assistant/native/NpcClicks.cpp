#include "assistant/native/NpcClicks.h"

#include "assistant/ScreenPort.h"
#include "assistant/native/Question.h"
#include "assistant/native/ShopGoods.h"
#include "core/npc/KNpc.h"
#include "core/player/KPlayer.h"
#include "core/send/ShopBuy.h"
#include "core/shell/KCoreShell.h"

namespace native {

static bool IsOffered(int answer) {
    return g_pScreen->CheckOpenUI(ServiceWindow::NpcDialog) && answer < g_bUISelLastSelCount;
}

bool NpcClicks::AnswerOrClick(Pause& talk, int npc) {
    constexpr auto kPatience = 2s;
    const int levels = m_wish.ClickMenu ? std::min<int>(m_wish.MenuCount, m_wish.Menus.size()) : 0;
    if (m_clicks >= 1 && m_menuStep < levels) {
        if (IsOffered(m_wish.Menus[m_menuStep])) {
            GiveAnswer(m_wish.Menus[m_menuStep++]);
            return talk.Acted(kPatience);
        }
        if (talk.Holds()) return true;
        m_menuStep = levels;  // what is asked later is for the player
    }
    if (m_clicks >= PositiveOr(m_wish.ClickRepeat, 1)) return false;
    ClientPlayer().m_nSelectedNpc = ClientPlayer().m_nLastSelectedNpc = npc;
    g_pCoreShell->LockSomeoneAction(npc);
    m_clicks++;
    m_menuStep = 0;
    return talk.Acted(kPatience);
}

bool NpcClicks::Buys() {
    if (IsClientShopBuyPending()) return true;
    const int held = CountInventoryAutoItemByName(m_wish.NpcItemName);
    // If nothing has come of the last purchase, nothing would of the next.
    if (const auto before = std::exchange(m_heldBefore, {})) m_toBuy = held > *before ? m_toBuy - (held - *before) : 0;
    if (m_toBuy < 1 || !BuyNamedItemFromCurrentShop(m_wish.NpcItemName, m_toBuy)) return false;
    m_heldBefore = held;
    return true;
}

bool NpcClicks::ProcessNpcAutomation(Session& session, const RUAutoNpcSettings& wish) {
    constexpr int kSight = 2048, kUsualPauseMs = 300;
    Pause& pause = session.pauses.npc;
    if (wish != m_wish) {
        m_wish = wish;
        m_clicks = m_menuStep = 0;
        m_toBuy = wish.BuyNpcItem ? wish.BuyCount : 0;
        m_heldBefore.reset();
        pause.End();
    }
    if (!wish.Enable || pause.Holds()) return false;
    if (Buys()) return pause.Acted(1s);

    const KNpc* const own = AliveSelf();
    if (!own || wish.NpcName.empty()) return false;
    const int npc = FindNpcByName(wish.NpcName, kSight);
    if (!npc || session.people.HasLaidAside(Npc[npc].m_dwServerId)) return pause.Idled(2s);
    if (!IsWithin(own->GetMpsPos(), Npc[npc].GetMpsPos(), kNear)) {
        if (session.IsLedBackFrom(Npc[npc].GetMpsPos())) return pause.Idled(2s);
        session.people.RunTo(Npc[npc].m_dwServerId, Npc[npc].GetMpsPos());
        return pause.Acted(0.8s);
    }
    if (AnswerOrClick(session.pauses.talk, npc))
        return pause.Acted(Milliseconds(PositiveOr(wish.ClickSpeedMs, kUsualPauseMs)));
    if (wish.UseNpcItem || wish.SubmitNpcItem) pause.For(5s);
    return false;
}

}  // namespace native
