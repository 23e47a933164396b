#include "assistant/native/TravelDialog.h"

#include "assistant/MatchName.h"
#include "base/data/KIniFile.h"
#include "core/FreshAtStart.h"

#include <algorithm>

namespace native {

using Numbers = std::initializer_list<int>;

// --- A driver --------------------------------------------------------------------------------------------------------

static std::optional<KIniFile> l_mapNames;
static const FreshAtStart l_fresh(l_mapNames);

static std::string FoldedNameOf(int map) {
    if (!l_mapNames) l_mapNames.emplace().Load("\\maps\\MapNames.ini");
    return map < 1 ? "" : NormalizeMatchName(l_mapNames->GetString("Map_Name", std::to_string(map)));
}

static bool ContainsWholeNumber(std::string_view answer, const std::string& wordAndNumber) {
    for (size_t at = 0; (at = answer.find(wordAndNumber, at)) != answer.npos;) {
        at += wordAndNumber.size();
        if (at == answer.size() || answer[at] < '0' || answer[at] > '9') return true;
    }
    return false;
}

static bool NamesMap(std::string_view answer, int map) {
    const std::string id = std::to_string(map);
    return ContainsFolded(answer, FoldedNameOf(map)) || answer == id || ContainsWholeNumber(answer, "map " + id) ||
           ContainsWholeNumber(answer, "id " + id);
}

static bool NamesGroupOf(std::string_view answer, int map, int step) {
    constexpr int kMapBehindTwoMenus = 90;
    static const struct {
        Numbers maps;
        std::initializer_list<std::string_view> keywords;
    } kGroups[] = {
        {{1, 11, 37, 78, 80, 162, 176}, {"thi va thon", "thanh thi", "thi tran", "thi - thon"}},
        {{20, 53, 54, 99, 100, 101, 121, 153, 174, 175}, {"thi va thon", "thon trang", "thi - thon"}},
        {{13, 25, 49, 59, 81, 103, 115, 131, 154, 183}, {"mon phai", "tong phai"}},
        {{24,  75,  90,  93,  124, 144, 152, 158, 170, 171, 224, 225, 226, 227, 319,
          321, 322, 336, 340, 875, 917, 918, 919, 920, 921, 922, 923, 924, 949, 950},
         {"noi luyen cong", "luyen cong"}},
    };
    if (map == kMapBehindTwoMenus && step == 1) return ContainsAnyKeyword(answer, {"cap 9", "9x", "90"});
    if (map == kMapBehindTwoMenus && step == 2) return answer == "90" || ContainsFolded(answer, "cap 90");
    return step == 0 && std::ranges::any_of(kGroups, [&](const auto& group) {
               return std::ranges::count(group.maps, map) && ContainsAnyKeyword(answer, group.keywords);
           });
}

static bool TurnsPage(std::string_view answer) {
    return ContainsAnyKeyword(answer, {"trang sau", "tiep theo", "ke tiep"}) ||
           IsAnyKeyword(answer, {"tiep", "sau", "next"});
}

static bool Confirms(std::string_view answer) {
    return IsAnyKeyword(answer, {"dong y", "xac nhan", "ok", "duoc", "tiep tuc"}) ||
           ContainsAnyKeyword(answer, {"di chuyen", "su dung"});
}

std::optional<TravelAnswer> ChooseDriverAnswer(Answers answers, int map, int step) {
    constexpr int kMostSteps = 8;
    std::vector<int> serious;
    for (int index = 0; index < std::ssize(answers); index++)
        if (!answers[index].empty() && !IsCancelAnswer(answers[index])) serious.push_back(index);
    const bool onlyConfirms = serious.size() == 1 && Confirms(answers[serious.front()]);

    for (const int index : serious)
        if (NamesMap(answers[index], map)) return {{index, true}};
    for (const int index : serious)
        if (step < kMostSteps && NamesGroupOf(answers[index], map, step)) return {{index, onlyConfirms, true}};
    for (const int index : serious)
        if (step < kMostSteps && TurnsPage(answers[index])) return {{index, onlyConfirms, true}};
    if (onlyConfirms) return {{serious.front(), true}};
    return {};
}

// --- A talisman ------------------------------------------------------------------------------------------------------

/// The answers that lead to the map; none when no menu has it.
static std::vector<int> TalismanPathTo(int map) {
    constexpr int kOther = -1;
    static const struct {
        Numbers path;
        Numbers maps;  ///< in the order of the last menu
    } kMenus[] = {
        {{2, 1, 1}, {kOther, kOther, kOther, kOther, 11}},
        {{2, 1, 2}, {kOther, kOther, kOther, kOther, 78}},
        {{2, 1, 3}, {kOther, kOther, kOther, kOther, 1}},
        {{2, 1, 4}, {kOther, 162}},
        {{2, 1, 5}, {kOther, kOther, kOther, kOther, 37}},
        {{2, 1, 6}, {kOther, kOther, kOther, kOther, 80}},
        {{2, 1, 7}, {176}},
        {{2, 2}, {53, 20, 99, 100, 101, 121, 153, 174, 175}},
        {{2, 3}, {103, 59, 25, 183, 13, 154, 49, 115, 81, 131}},
        {{2, 4, 0}, {2}},
        {{2, 4, 1}, {19, 3, 43, 179, 7}},
        {{2, 4, 2}, {170, 22, 4, 6, 92, 8}},
        {{2, 4, 3}, {167, 172, 173, 5, 23, 41}},
        {{2, 4, 4}, {164, 165, 24, 42, 38, 182}},
        {{2, 4, 5}, {166, 79, 196, 94, 114, 69}},
        {{2, 4, 6}, {319, 55, 72, 169, 123, 76}},
        {{2, 4, 7}, {203, 181, 320, 224, 198, 202, 204, 10, 199, 205}},
        {{2, 5}, {875, 322, 321, 75, 225, 226, 227, 336, 340, 144, 93, 124, 152}},
    };
    for (const auto& menu : kMenus) {
        const int* const entry = std::ranges::find(menu.maps, map);
        if (map == kOther || entry == menu.maps.end()) continue;
        std::vector<int> path(menu.path);
        path.push_back(entry - menu.maps.begin());
        return path;
    }
    return {};
}

std::optional<TravelAnswer> ChooseTalismanAnswer(Answers answers, int map, int step) {
    const std::vector<int> path = TalismanPathTo(map);
    if (step >= std::ssize(path) || path[step] >= std::ssize(answers) || IsCancelAnswer(answers[path[step]])) return {};
    return {{path[step], step + 1 == std::ssize(path), true}};
}

}  // namespace native
