/*
 * Turns the assistant's settings into the words its panel shows. A name from the layout is
 * resolved to a provider, and the provider decides which setting is read and how it is worded.
 * Name lists take their wording from formats in the field's own section, while route points go
 * through one helper for both the summary and the list rows, so the two read alike. The settings
 * are only read here, and an empty route or a list of blank names gives an empty text.
 */
#include "ui/assistant/ValueTexts.h"

#include "base/common/Formatter.h"
#include "base/common/KStrBase.h"
#include "core/market/ZqStallMarketplace.h"
#include "core/ports/PlacePort.h"
#include "ui/assistant/AutoLayout.h"
#include "ui/assistant/DisplayName.h"
#include "ui/assistant/MedicineGoods.h"

#include <algorithm>

using enum AutoProvider;

// Matches the whole name, case included: "movement.route" gives Route, "Movement.Route" gives no
// value, so the caller has to handle a name that is not in the table.
std::optional<AutoProvider> AutoProviderOf(std::string_view name) {
    constexpr std::pair<std::string_view, AutoProvider> kProviders[] = {
        {"loot.pick_type", PickType},   {"npc.name", NpcName},          {"movement.follow_name", FollowName},
        {"loot.pick_names", PickNames}, {"loot.skip_names", SkipNames}, {"party.names", PartyNames},
        {"movement.route", Route},      {"medicine.hp", LifeMedicine},  {"medicine.mana", ManaMedicine},
    };
    for (const auto& [its, provider] : kProviders)
        if (its == name) return provider;
    return {};
}

// A point without a map of its own, 0 or less, takes the map of the training settings: Map 0 with
// MapId 53 is worded as map 53.
static std::string AutoRoutePointText(const RUAutoTrainSettings& train, const RUAutoRoutePoint& point) {
    const int map = point.Map > 0 ? point.Map : train.MapId;
    const KSceneNameAndFocus here = g_pPlace->GetSceneNameAndFocus();
    // The current scene's own name serves when the point lies on that map or when no map is set at
    // all. Another map, or a scene without a name, needs the lookup by id.
    const bool isElsewhere = (map > 0 && map != here.mapId) || here.name.empty();
    const std::string name = isElsewhere ? ZqStallMarketplace::MarketplaceMapName(map) : here.name;
    return FormatText("%d, %d - %s", point.X, point.Y, ZqRuAutoNormalizeDisplayName(name));
}

static std::string RouteSummary(const RUAutoTrainSettings& train) {
    // back() below needs at least one point. Three points read as "3 điểm - " followed by the
    // third.
    if (train.Route.empty()) return {};
    return FormatText("%d điểm - %s", train.Route.size(), AutoRoutePointText(train, train.Route.back()));
}

/// The name goes in last: what it holds is not taken for a placeholder.
static std::string AutoUiFormatNameList(const AutoSection& field, const std::vector<std::string>& names,
                                        std::string (*shown)(std::string_view) = ZqRuAutoNormalizeDisplayName) {
    // One name stands for the whole list, so leading blanks are skipped. A list of nothing but
    // blanks counts as empty.
    const auto first = std::ranges::find_if_not(names, &std::string::empty);
    if (first == names.end()) return {};
    // The format and the count go by the full size of the list, blanks included: "" and "A" give
    // MultipleFormat with a count of 2, and A as the item.
    std::string text = TReplaceText(field.Text(names.size() == 1 ? "SingleFormat" : "MultipleFormat"), "{count}",
                                    std::to_string(names.size()));
    // Names have no position, so the placeholders of a route point are filled with 0 and do not
    // show up as raw braces.
    for (const char* const ofRoutes : {"{x}", "{y}", "{map}"}) text = TReplaceText(text, ofRoutes, "0");
    return TReplaceText(text, "{item}", shown(*first));
}

std::string AutoProviderValueText(AutoProvider provider, const AutoSection& field, const AutoSettings& settings) {
    switch (provider) {
        // The number of the pick type is part of the key: type 2 reads "Option2" from the field's
        // section.
        case PickType: return field.Text("Option" + std::to_string(settings.Pick.PickAllType));
        case NpcName: return ZqRuAutoNormalizeDisplayName(settings.RU.Npc.NpcName);
        case FollowName: return AutoPlayerDisplayName(settings.RU.Support.FollowName);
        case PickNames: return AutoUiFormatNameList(field, settings.RU.Loot.Names);
        case SkipNames: return AutoUiFormatNameList(field, settings.RU.Loot.SkipNames);
        case PartyNames: return AutoUiFormatNameList(field, settings.RU.Support.PartyNames, AutoPlayerDisplayName);
        case Route: return RouteSummary(settings.RU.Train);
        case LifeMedicine: return ChosenMedicineName(settings.Support, AutoItemKind::Life);
        case ManaMedicine: return ChosenMedicineName(settings.Support, AutoItemKind::Mana);
    }
    // Reached only by a value outside the enumerators, since each case above returns.
    return {};
}

// A provider other than Route gives the party names, so callers should ask for those two only.
// There is one text per entry in the order of the settings, so a row's index is also the index of
// its point or name.
std::vector<std::string> AutoListTexts(AutoProvider provider, const AutoSettings& settings) {
    std::vector<std::string> texts;
    if (provider == Route)
        for (const RUAutoRoutePoint& point : settings.RU.Train.Route)
            texts.push_back(AutoRoutePointText(settings.RU.Train, point));
    else
        for (const std::string& name : settings.RU.Support.PartyNames) texts.push_back(AutoPlayerDisplayName(name));
    return texts;
}
