/*
 * Lays out the state skills of one character as rows of icons with the time left under each, and
 * opens a description on a tap. Every update compares what would be seen now with what is shown,
 * and only a difference leads to Rebuild(). That keeps the icons of states that go on, drops the
 * others, makes all time texts anew and places everything again. The skill id is the tag of each
 * icon, which ties icon, state and table entry together. The description hangs in the scene, not
 * in the strip, and is held by a weak pointer.
 */
#include "game/hud/KuiStateSkillControlVN.h"

#include "core/npc/KNpc.h"
#include "core/npc/skill/KSkillManager.h"
#include "engine/node/Sprite.h"
#include "engine/widget/Menu.h"
#include "game/hud/Hud.h"
#include "game/hud/StateDescription.h"
#include "scene/draw/Kgetinidata.h"
#include "scene/text/ZqLinuxBitmapFont12.h"

#include <algorithm>

using namespace engine;

static constexpr float kIconSize = 28, kGap = 10, kRowHeight = 58;
static constexpr float kIconY = -14, kTimeY = -41;  // their middles in the first row
static constexpr int kIconsARow = 8;
static constexpr Color kTimeColor{0, 255, 54}, kPressedTint{180, 180, 180};

KuiStateSkillControlVN* KuiStateSkillControlVN::create_(int npc) { return make<KuiStateSkillControlVN>(npc); }

bool KuiStateSkillControlVN::init(int npc) {
    if (!Layer::init()) return false;
    m_npc = npc;
    m_table = LoadSkillStateTable();
    add(m_holder = Node::create(), -1);
    m_holder->add(m_icons = Menu::create(), 2, "icons");
    m_holder->add(m_times = Node::create(), 3, "times");
    setTouch(TouchMode::OneByOne);
    setSwallow(false);
    setUpdating(true);
    return true;
}

void KuiStateSkillControlVN::setLayerVisible(bool visible) { m_holder->setVisible(visible); }

// --- Icons ---

bool KuiStateSkillControlVN::IsListed(const KStateNode& state) const {
    constexpr int kWithoutEnd = -1;
    // A state with 0 left has run out, while -1 never does. Rebuild() relies on the table check,
    // since IconOf() reads the entry with at().
    return (state.time > 0 || state.time == kWithoutEnd) && m_table.contains(state.skillId);
}

// Times are compared in whole seconds, so a running state causes a rebuild when its second changes
// and not in each frame. A change of level or of the order counts too. Without a valid index the
// last strip stays as it is.
void KuiStateSkillControlVN::refreshStateIcons() {
    if (!IsNpcIndex(m_npc)) return;
    m_present.clear();
    for (const KStateNode& state : Npc[m_npc].m_StateSkills)
        if (IsListed(state)) m_present.push_back({state.skillId, state.level, SecondsLeft(state.time)});
    if (m_present == m_shown) return;
    // Must be set before Rebuild(), which looks in m_shown for the icons to keep.
    m_shown = m_present;
    Rebuild();
}

/// An icon stays for as long as its state does: a finger may be on it while the time ticks. Null without a picture.
Node* KuiStateSkillControlVN::IconOf(const KStateNode& state) {
    if (Node* known = m_icons->child(state.skillId)) return known;
    Texture* picture = _getinidata.findinidata_new(m_table.at(state.skillId).image);
    // The skill's own icon is only a substitute for a missing table picture. The level is raised
    // to at least 1 for the lookup.
    const ISkill* skill = picture ? nullptr : g_SkillManager.GetSkill(state.skillId, std::max(state.level, 1));
    if (skill) picture = _getinidata.findinidata_new(skill->getIconPath());
    if (!picture) return nullptr;

    const auto face = [picture](Color tint) {
        Sprite* sprite = Sprite::create(picture);
        sprite->setScale(kIconSize / std::max(picture->size().width, picture->size().height));
        sprite->setColor(tint);
        return sprite;
    };
    Node* icon =
        MenuItem::create(face({}), face(kPressedTint), nullptr, [this](MenuItem& item) { showStateSkillDesc(item); });
    m_icons->add(icon, 1, state.skillId);
    return icon;
}

void KuiStateSkillControlVN::Rebuild() {
    // Icons that stay are the same nodes as before and are only moved; the time texts below are
    // all replaced.
    for (ChildWalk walk(*m_icons, ChildWalk::All); Node* icon = walk.next();)
        if (std::ranges::find(m_shown, icon->tag(), &Shown::skillId) == m_shown.end()) icon->remove();
    m_times->removeChildren();

    int count = 0;
    Vec2 slot;  // its upper left corner
    for (const KStateNode& state : Npc[m_npc].m_StateSkills) {
        Node* icon = IsListed(state) ? IconOf(state) : nullptr;
        if (!icon) continue;
        Node* time = ZqLinuxBitmapFont12::CreateTextNodeWithAdvanceScale(formatStateTimeLeft(state.time), kTimeColor,
                                                                         true, 0.66f);
        // A column is as wide as the wider of icon and text. With a text of 40 the icon's middle
        // is at 20 and the next column starts at 50; with a text of 20 the icon's 28 count and the
        // next starts at 38.
        const float width = std::max(time ? time->contentSize().width : 0, kIconSize);
        icon->setPosition(slot + Vec2{width / 2, kIconY});
        if (time) {
            time->setAnchor({0.5f, 0.5f});
            time->setPosition(slot + Vec2{width / 2, kTimeY});
            m_times->add(time);
        }
        // After the eighth icon the row ends: the ninth starts at x 0, 58 units lower. States
        // without a picture were skipped above and leave no hole.
        slot = ++count % kIconsARow == 0 ? Vec2{0, slot.y - kRowHeight} : slot + Vec2{width + kGap, 0};
    }
    setLayerVisible(count > 0);
    // With no state left there is nothing an open description could belong to.
    if (count == 0) removeStateSkillDesc();
}

// --- The description ---

void KuiStateSkillControlVN::showStateSkillDesc(const Node& icon) {
    const auto entry = m_table.find(icon.tag());
    if (entry == m_table.end() || !IsNpcIndex(m_npc)) return;
    const auto& states = Npc[m_npc].m_StateSkills;
    const auto state = std::ranges::find(states, icon.tag(), &KStateNode::skillId);
    // The state may have ended since the icon was last laid out.
    if (state == states.end()) return;

    removeStateSkillDesc();
    // Climbs until the parent is the root, so that the popup is added to the root's child and not
    // to the strip, which would hide it along with itself.
    Node* gameScene = this;
    while (gameScene->parent() && gameScene->parent()->parent()) gameScene = gameScene->parent();
    m_popup = CreateStateDescription(*state, entry->second, icon.worldBounds().center());
    // The popup was placed by the icon's middle in world coordinates; the scene needs its own.
    m_popup->setPosition(gameScene->toLocal(m_popup->position()));
    gameScene->add(m_popup, kHudZ, "stateDescription");  // over the chat history, which may lie there
}

void KuiStateSkillControlVN::removeStateSkillDesc() {
    if (m_popup) m_popup->remove();
}

// A touch on the open description is claimed and leaves it open. Any other closes it and is not
// claimed.
bool KuiStateSkillControlVN::touchBegan(const Touch& touch) {
    if (m_popup && m_popup->hit(touch.point)) return true;
    removeStateSkillDesc();
    return false;
}
