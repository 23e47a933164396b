/*
 * Holds the figure of each character: the sprites of its parts by layer, its shadow, and the
 * action they show. What the character does, its weapon in layer 0 and whether it rides together
 * choose the action number in UpdateAction, which reloads all styled groups when that number
 * changes. A change of style that leaves the action alone reloads only its own group. SetPos and
 * Remove carry the figure into the place and out of it, along with what the world view keeps for
 * it.
 */
#include "scene/npc/KNpcRes.h"

#include "core/Pools.h"
#include "core/ports/PlacePort.h"
#include "core/ports/SoundPort.h"
#include "scene/draw/BodyCache.h"
#include "scene/draw/WorldNodes.h"
#include "scene/draw/WorldView.h"
#include "scene/tree/KIpoTree.h"

#include <utility>
#include <vector>

static std::vector<KNpcRes> l_pictures;

KNpcRes& NpcRes(int npc) {
    // All entries are made at the first call and the vector does not grow afterwards, so a
    // reference stays good until ForgetNpcPictures. The index itself is not checked.
    if (l_pictures.empty()) l_pictures.resize(kMaxNpc);
    return l_pictures[static_cast<size_t>(npc)];
}

void ForgetNpcPictures() { l_pictures.clear(); }

void NpcSprite::Play(const SpriteEntry& sprite) {
    // The file is set only when the name differs, so asking again for the same sprite leaves the
    // running one untouched.
    if (std::exchange(m_name, sprite.name) != sprite.name)
        SetSprFile(sprite.name.text(), sprite.frames, sprite.directions, sprite.interval);
}

void NpcSprite::PlayOnce() {
    if (!Plays()) return;
    CatchUp();
    if (CheckEnd()) Stop();
}

static bool IsHero(std::string_view kind) { return kind == "MainMan" || kind == "MainLady"; }

bool KNpcRes::Init(std::string_view kind) {
    m_kind = g_NpcResList.AddNpcRes(kind);
    m_order = nullptr;
    m_sound = {};
    // With an unknown kind m_kind is null, and UpdateAction, SetPartInfo and SetHorse return
    // early. UpdateActionNormal and LoadGroup don't test it, so they may be called only behind
    // such a test.
    if (!m_kind) return false;

    m_action = m_horseStyle = 0;
    m_riding = m_blur = m_soundPlayed = false;
    m_soundAction = -1;
    m_styles = {};
    // Must follow the resets above, because it loads the parts by m_action and m_styles.
    UpdateActionNormal();
    // SetPartInfo refuses this group, so it is loaded here, with style 0.
    for (int layer = 0; layer < kPartLayers; layer++) LoadGroup(layer, PartGroup::Wings, 0);

    for (KStateSpr& state : m_states) state.Release();
    for (NpcSprite* sprite : {&m_special, &m_framed, &m_menuSign}) sprite->Stop();
    m_trail.Remove();
    return true;
}

// --- Action and looks ---

void KNpcRes::SetAction(NpcAction doing) {
    // The new value is stored only if there is a kind and the value is not negative; a repeated
    // one changes nothing.
    if (m_kind && doing >= NpcAction{} && std::exchange(m_doing, doing) != doing) UpdateAction(false);
}

void KNpcRes::SetRideHorse(bool riding) {
    m_riding = riding;
    UpdateAction(false);
}

void KNpcRes::ChangeFeature(std::string_view kind, const NpcFeature& feature) {
    if (kind.empty() || !m_kind) return;
    if (!IsHero(kind)) {
        m_riding = false;
    } else if (feature.weapon >= 0) {
        // The new weapon chooses the action for all parts before any of them changes.
        const int weapon = std::exchange(Style(0, PartGroup::Weapon), feature.weapon);
        UpdateAction(true);
        // The old style goes back so that SetPartInfo below still sees a change of weapon. Its
        // UpdateAction(false) then finds no new action, and it loads just the weapon group.
        Style(0, PartGroup::Weapon) = weapon;
    }
    // A negative style in the feature is refused by SetPartInfo and leaves that group as it was.
    SetPartInfo(0, PartGroup::Helm, feature.helm);
    SetPartInfo(0, PartGroup::Armor, feature.armor);
    SetPartInfo(0, PartGroup::Weapon, feature.weapon);
    SetPartInfo(0, PartGroup::Horse, feature.horse);
    SetPartInfo(0, PartGroup::Cloak, feature.cloak);
}

void KNpcRes::SetPartInfo(int layer, PartGroup group, int style) {
    if (layer < 0 || layer >= kPartLayers || group >= PartGroup::Wings || style < 0 || !m_kind) return;
    const bool changed = std::exchange(Style(layer, group), style) != style;
    // Style 0 means no cloak. This comes before the test for a change, so the cloak is stopped
    // even if the style was 0 already.
    if (group == PartGroup::Cloak && style == 0) return StopGroup(layer, group);
    if (!changed) return;
    // Only the weapon of layer 0 has a say in the action. If it brings a new one, UpdateAction has
    // already loaded every styled group, this one included.
    if (layer == 0 && group == PartGroup::Weapon && UpdateAction(false)) return;
    LoadGroup(layer, group, style);
}

void KNpcRes::SetHorse(int style) {
    // The style is stored last in this test, so a refused one does not replace the current one.
    if (style < 0 || !m_kind || std::exchange(m_horseStyle, style) == style) return;
    for (int layer = 0; layer < kPartLayers; layer++) LoadGroup(layer, PartGroup::Horse, style);
}

// True means that all styled groups were loaded anew. `force` does this even if the action number
// stays the same.
bool KNpcRes::UpdateAction(bool force) {
    if (!m_kind) return false;
    const auto actionOf = [this](NpcAction doing) {
        return m_kind->GetActNo(static_cast<int>(doing), Style(0, PartGroup::Weapon), m_riding);
    };
    int action = actionOf(m_doing);
    // A rider of a hero kind with no action for what it does is shown standing instead.
    if (action < 0 && m_riding && IsHero(m_kind->Name())) action = actionOf(NpcAction::Stand);
    // Without a fitting action the figure keeps the one it has.
    if (action < 0 || (!force && action == m_action)) return false;
    m_action = action;
    UpdateActionNormal();
    return true;
}

void KNpcRes::UpdateActionNormal() {
    for (int layer = 0; layer < kPartLayers; layer++)
        for (int g = 0; g < kStyledGroups; g++) {
            const auto group = static_cast<PartGroup>(g);
            // The same rule as in SetPartInfo: a cloak of style 0 is stopped, not loaded.
            if (group == PartGroup::Cloak && Style(layer, group) == 0)
                StopGroup(layer, group);
            else
                LoadGroup(layer, group, Style(layer, group));
        }
    m_shadow.Play(m_kind->GetShadow(m_action));
}

void KNpcRes::LoadGroup(int layer, PartGroup group, int style) {
    for (int part = FirstPartOf(group); part < FirstPartOf(group) + kPartsPerGroup; part++)
        m_parts[layer][part].Play(m_kind->GetSprite(part, m_action, style, layer));
}

void KNpcRes::StopGroup(int layer, PartGroup group) {
    for (NpcSprite& part : std::span(m_parts[layer]).subspan(FirstPartOf(group), kPartsPerGroup)) part.Stop();
}

// --- In the place ---

void KNpcRes::SetPos(int npc, MapPoint point, int height, bool focus) {
    m_point = point;
    m_height = height;
    if (focus) {
        g_pPlace->SetFocusPosition(point.x, point.y, false);
        // setUiplayerPos ignores everyone but the own character, so `focus` alone does not move
        // the HUD's point.
        if (g_pWorldView) g_pWorldView->nodes().setUiplayerPos(npc, point, height);
    }
    g_pPlace->MoveObject(SceneObjectKind::Npc, npc, point.x, point.y, height, kSortedLayer | kTopLayer);
}

void KNpcRes::Remove(int npc) {
    if (g_pWorldView) {
        // Removed, unlike OutOfView, clears the nodes even if they were marked as cleared before.
        g_pWorldView->nodes().ClearOtherNode(npc, ObjNodeEnd::Removed);
        g_pWorldView->bodies().ClearCachedMobileNpcBody(npc);
    }
    g_pPlace->RemoveObject(SceneObjectKind::Npc, npc);
    // The copies stand in the place as things of their own, so removing the character does not
    // take them along.
    m_trail.Remove();
}

void KNpcRes::StopSound() const {
    // An empty name means there is no sound to stop. The name is kept, so a second call asks for
    // the same file again.
    if (!m_sound.empty()) g_pSound->StopFileSound(m_sound);
}
