// Nothing calls these yet.

#include "base/text/DamagedTexts.h"
#include "core/npc/KNpc.h"
#include "core/player/KPlayer.h"
#include "core/ports/PlacePort.h"
#include "core/shell/SceneMapKind.h"
#include "core/world/KSubWorld.h"

namespace SceneMapKind {

static KUiAttackInfo Shown(const AttAckInfo& info) { return {info.name, info.text, info.number}; }

// Takes the first city whose map text contains the name anywhere in it. If none does, the texts
// for nobody are shown.
static KUiAttackInfo AttackInfoOf(const std::string& mapName) {
    for (const auto& [city, info] : ClientPlayer().m_Tong.m_WarCities)
        if (info.mapText.find(mapName) != std::string::npos) return Shown(info);
    return Perform(NoAttackInfo{});
}

// Uses find rather than the index operator, so asking for a missing text gives an empty string and
// adds no entry.
static std::string MapText(int number) {
    const auto found = SubWorld.m_Texts.find(number);
    return found == SubWorld.m_Texts.end() ? std::string() : found->second;
}

KUiMapSummary Perform(Summary) {
    constexpr uint32_t kFramesPerMinute = 100, kMinutesPerDay = 24 * 60;  // of the game's world
    const KPlayer& player = ClientPlayer();
    KUiMapSummary summary{g_pPlace->GetSceneNameAndFocus()};
    // The day wraps after 1440 minutes: frame 150000 is minute 1500, which gives 60, one hour into
    // the day.
    summary.minuteOfDay = static_cast<int>(SubWorld.m_dwFrame / kFramesPerMinute % kMinutesPerDay);
    // Searches with the name that the initialiser above has filled in, so it must stay after it.
    summary.attack = AttackInfoOf(summary.name);
    summary.nationalWar = SubWorld.Has(MapFlag::NationalWar);
    summary.noTimeLimit = SubWorld.Has(MapFlag::NoTimeLimit);
    summary.texts = {MapText(14), MapText(15)};
    summary.tongName = player.m_Tong.GetTongName();
    summary.taskValue = player.m_Task.GetSaveVal(TaskId::AutoSkillSet);
    // There may be no own character; the name and the figure then keep their defaults.
    if (const KNpc* own = OwnNpc()) {
        summary.ownName = own->m_szName;
        summary.tongFigure = static_cast<int>(own->m_nTongFigure);
    }
    return summary;
}

// Looks the city up by its key, not by its text. An unknown city gives an empty record, not the
// texts for nobody.
KUiAttackInfo Perform(CityAttackInfo kind) {
    const auto& cities = ClientPlayer().m_Tong.m_WarCities;
    const auto found = cities.find(kind.city);
    return found == cities.end() ? KUiAttackInfo{} : Shown(found->second);
}

// Also the fallback of AttackInfoOf. The number is left at its default.
KUiAttackInfo Perform(NoAttackInfo) { return {std::string(DamagedTexts::kNobody), std::string(DamagedTexts::kNobody)}; }

std::optional<KSceneMapInfo> Perform(MapInfo) { return g_pPlace->GetMapInfo(); }
// This request and those below hand their values straight to g_pPlace; nothing is kept here.
void Perform(SetMapParam kind) { g_pPlace->SetMapParam(kind.shownElements, kind.width, kind.height); }
void Perform(PaintMap kind) { g_pPlace->PaintMap(kind.x, kind.y); }
void Perform(SetFocusOffset kind) { g_pPlace->SetMapFocusPositionOffset(kind.x, kind.y); }
void Perform(FollowMapMove kind) { g_pPlace->FollowMapMove(kind.follows); }
void Perform(DrawGreenLine kind) { g_pPlace->DrawGreenLine(kind.x, kind.y); }
void Perform(FindPos kind) { g_pPlace->FindPos(kind.x, kind.y); }
void Perform(DelGreenLine) { g_pPlace->DelGreenLine(); }

}  // namespace SceneMapKind
