#include "ui/social/KuiPlayerSelFunVN.h"

#include "core/npc/KNpc.h"
#include "core/shell/KCoreShell.h"
#include "engine/app/App.h"
#include "engine/node/NineSlice.h"
#include "engine/node/Shapes.h"
#include "ui/social/ActionList.h"
#include "ui/social/ActionMenuLayout.h"
#include "ui/social/TargetCard.h"
#include "widgets/ZqActionButton.h"

#include <cmath>
#include <utility>

using namespace engine;

KuiPlayerSelFunVN* KuiPlayerSelFunVN::create(std::string_view name, int index, int, OnClose onClose) {
    return make<KuiPlayerSelFunVN>(name, index, std::move(onClose));
}

bool KuiPlayerSelFunVN::init(std::string_view name, int index, OnClose onClose) {
    if (!IsNpcIndex(index) || !Layer::init()) return false;
    m_onClose = std::move(onClose);
    m_target = index;
    m_player = name;

    add(m_panel = Node::create());
    m_frame = NineSlice::create("ui/interaction/frame_a_compact.png", Rect{{14, 14}, {228, 228}});
    if (m_frame) {
        m_frame->setAnchor({0, 1});
        m_frame->setPosition(0, ActionMenuLayout::kCard.height);
        m_panel->add(m_frame, 0, "action frame");
    }
    m_panel->add(m_card = TargetCard::create(name, Target().m_cSeries, Target().m_cSex), 1);
    m_panel->add(m_list = make<ActionList>(), 1, "actions");
    AddTrim();
    if (isValidInteractionTarget()) m_card->updateNpcInfo(Target());
    PlayerItemTurn(false);
    setTouch(TouchMode::OneByOne);
    setUpdating(true);
    return true;
}

void KuiPlayerSelFunVN::AddTrim() {
    m_panel->add(m_trim = Node::create(), 2);
    auto* const separator = Shapes::create();
    separator->line({14, 3}, {186, 3}, {0.7f, 0.56f, 0.24f, 0.7f});
    m_trim->add(separator);

    auto* const fold = ZqActionButton::Item::Create("X", {20, 20}, [this](MenuItem&) { PlayerItemTurn(false); });
    if (fold) fold->setPosition(206, 54);
    m_trim->add(fold, 1, "fold");
}

// --- Folding and closing ---------------------------------------------------------------------------------------------

void KuiPlayerSelFunVN::layoutInteractionMenu() {
    const Rect& visible = screen().visible;
    const auto layout =
        m_list->isVisible() ? ActionMenuLayout::Unfolded(visible, m_list->count()) : ActionMenuLayout::Folded(visible);
    m_panel->setScale(layout.scale);
    m_panel->setPosition(layout.origin);
    if (m_frame) m_frame->setContentSize(layout.frame);
    m_screen = visible.size;
}

void KuiPlayerSelFunVN::PlayerItemTurn(bool show) {
    resetInteractionTouch();
    if (show) {
        m_list->removeChildren();
        AddActions();
    }
    m_list->setVisible(show);
    m_trim->setVisible(show);
    layoutInteractionMenu();
}

void KuiPlayerSelFunVN::okCallBackFunc() {
    resetInteractionTouch();
    if (const OnClose onClose = std::exchange(m_onClose, {})) onClose();
    remove();
}

KNpc& KuiPlayerSelFunVN::Target() const { return Npc[m_target]; }

bool KuiPlayerSelFunVN::isValidInteractionTarget() const {
    return g_pCoreShell && Target().m_dwServerId && Target().IsPlayerKind() && Target().IsPlaced();
}

void KuiPlayerSelFunVN::update(Seconds) {
    if (!isValidInteractionTarget()) return okCallBackFunc();
    m_card->updateNpcInfo(Target());
    if (screen().visible.size != m_screen) layoutInteractionMenu();
}

// --- Touches ---------------------------------------------------------------------------------------------------------

static bool HasMoved(const Touch& touch) {
    constexpr float kLongestSlip = 18;
    const Vec2 slip = touch.point - touch.start;
    return std::hypot(slip.x, slip.y) > kLongestSlip;
}

void KuiPlayerSelFunVN::resetInteractionTouch() {
    if (m_press && m_press->entry) m_press->entry->setPressed(false);
    m_press.reset();
}

bool KuiPlayerSelFunVN::touchBegan(const Touch& touch) {
    if (!isValidInteractionTarget()) return false;
    const bool onList = m_list->Holds(touch.point);
    const bool hits = onList || m_card->getHeaderTouchRect().contains(touch.point);
    if (m_press) return hits;
    if (!hits) {
        m_list->isVisible() ? PlayerItemTurn(false) : okCallBackFunc();
        return false;
    }
    m_press = {.finger = touch.id, .onCard = !onList};
    if (onList) m_press->entry = m_list->getMenuItemAtPoint(touch.point);
    if (m_press->entry) m_press->entry->setPressed(true);
    return true;
}

void KuiPlayerSelFunVN::touchMoved(const Touch& touch) {
    if (!m_press || m_press->finger != touch.id) return;
    m_press->moved |= HasMoved(touch);
    if (MenuItem* const entry = m_press->entry)
        entry->setPressed(!m_press->moved && m_list->getMenuItemAtPoint(touch.point) == entry);
}

void KuiPlayerSelFunVN::touchEnded(const Touch& touch) {
    if (!m_press || m_press->finger != touch.id) return;
    const Press press = *m_press;
    resetInteractionTouch();
    if (press.moved || HasMoved(touch) || !isValidInteractionTarget()) return;
    if (press.onCard && m_card->getHeaderTouchRect().contains(touch.point)) PlayerItemTurn(!m_list->isVisible());
    if (MenuItem* const entry = press.entry; entry && m_list->getMenuItemAtPoint(touch.point) == entry)
        entry->activate();
}

void KuiPlayerSelFunVN::touchCancelled(const Touch& touch) {
    if (m_press && m_press->finger == touch.id) resetInteractionTouch();
}
