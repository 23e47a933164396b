// What plays on and around a character's body.

#include "base/data/KTabFile.h"
#include "core/shell/CoreTables.h"
#include "scene/draw/ImageStore.h"
#include "scene/draw/WorldView.h"
#include "scene/npc/KNpcRes.h"

#include <algorithm>

namespace {

constexpr int kLongestInterval = 1000;  // milliseconds a frame

/// As its own header describes it. The two intervals, in milliseconds, stand in for one that is too short or too long.
SpriteEntry DescribeEffect(SpriteName name, int forTooShort = 100, int forTooLong = kLongestInterval) {
    constexpr int kControlStep = 50;  // milliseconds
    if (name.empty()) return {};
    const auto image = m_ImageStore.GetImage(name.text());
    const SPRHEAD head = image ? image->Head() : SPRHEAD{};
    const int interval = head.interval < 1                  ? forTooShort
                         : head.interval > kLongestInterval ? forTooLong
                                                            : head.interval;
    // At least one direction, and at least one frame for each, so the division below neither fails
    // nor gives 0.
    const int directions = std::max<int>(head.directions, 1), frames = std::max<int>(head.frames, directions);
    // The last value is the length of a whole round in control steps, not that of a frame: 16
    // frames in 8 directions at 100 ms make 2 * 100 / 50 = 4.
    return {name, frames, directions, static_cast<int>(int64_t{frames / directions} * interval / kControlStep)};
}

}  // namespace

void KStateSpr::Show(int graphicId, const StateGraphic& graphic) {
    // Play lets a sprite that is already running go on; ending it first makes the effect begin
    // anew.
    Release();
    id = graphicId;
    firstBehind = graphic.firstBehind;
    endBehind = graphic.endBehind;
    sprite.Play(graphic.sprite);
}

void KStateSpr::Release() {
    id = 0;
    sprite.Stop();
}

std::span<KStateSpr> KNpcRes::StatesAt(StatePlace place) {
    // The slots lie place after place, six each, so place 1 has slots 6 to 11. This needs the
    // values of StatePlace to run from 0 to 2.
    return std::span(m_states).subspan(static_cast<size_t>(place) * kStatesPerPlace, kStatesPerPlace);
}

// Matches the slots to the list. What has left the list is released first, which makes room for
// newcomers, and what stays keeps its slot and its frame.
void KNpcRes::SetState(std::span<const uint8_t> graphics) {
    for (KStateSpr& state : m_states)
        if (state.id != 0 && !std::ranges::count(graphics, state.id)) state.Release();

    for (const int id : graphics) {
        // Also catches a number that is listed twice: the first one already holds a slot by then.
        if (id == 0 || std::ranges::count(m_states, id, &KStateSpr::id)) continue;
        const StateGraphic& graphic = g_NpcResList.States().GetInfo(id);
        if (graphic.sprite.name.empty()) continue;
        const auto slots = StatesAt(graphic.place);
        const auto free = std::ranges::find(slots, 0, &KStateSpr::id);
        // With all six slots of the place taken the effect is passed over, and a later call tries
        // again.
        if (free != slots.end()) free->Show(id, graphic);
    }
}

// At most one of the three places shows a title. The others are released, and a title that is
// already shown runs on without a restart.
void KNpcRes::SetStateGraphic(int id) {
    const StateGraphic& graphic = g_NpcResList.States().GetInfo(id);
    for (KStateSpr& title : m_titles) {
        if (graphic.sprite.name.empty() || &title != &TitleAt(graphic.place))
            title.Release();
        else if (title.id != id)
            title.Show(id, graphic);
    }
}

void KNpcRes::SetSprState(int title) {
    // Titles count from 1 and row 1 holds the column names, so title 1 is row 2. In a table of 10
    // rows the last title is 9.
    const bool listed = title > 0 && title < g_PlayerTitle.GetHeight();
    SetStateGraphic(listed ? g_PlayerTitle.GetInteger(title + 1, "SpeicalGraphic") : 0);  // so the table spells it
}

void KNpcRes::SetSpecialSpr(std::string_view file) {
    if (file.empty() || !g_pWorldView) return;
    m_special.PlayOnce();  // the last one may have ended out of view, and would begin again only if it has stopped
    m_special.Play(DescribeEffect(SpriteName(file)));
}

void KNpcRes::SetMenuStateSpr(MenuState state) {
    // A state without a sign gives an empty entry, which ends the sign that was playing.
    m_menuSign.Play(DescribeEffect(g_NpcResList.MenuSigns().GetStateSpr(static_cast<int>(state))));
}

bool KNpcRes::HasActiveMobileCombatVisual() const {
    // The id itself serves as the test, any slot other than 0 being in use. Titles and the menu
    // sign do not count.
    return m_blur || m_special.Plays() || m_framed.Plays() || std::ranges::any_of(m_states, &KStateSpr::id);
}

void KNpcRes::StepEffects() {
    // States and titles keep running until they are released, unlike the two below, which end
    // after one round.
    for (const auto effects : {std::span<KStateSpr>(m_states), std::span<KStateSpr>(m_titles)})
        for (KStateSpr& effect : effects)
            if (effect.id != 0) effect.sprite.GetNextFrame(true);

    for (NpcSprite* once : {&m_special, &m_framed}) once->PlayOnce();
}

// --- Nothing calls these yet -----------------------------------------------------------------------------------------

void KNpcRes::SetFrameSpr(std::string_view file, MapPoint point, int height, int interval) {
    m_framed.PlayOnce();
    // The same value replaces an interval that is too short and one that is too long; a usable one
    // in the file wins.
    m_framed.Play(DescribeEffect(SpriteName(file), interval, interval));
    // Position and height are kept in the sprite, where DrawEffectsInFront reads them back.
    m_framed.SetPos(point.x, point.y);
    m_framed.SetCenterPos(0, height);
}
