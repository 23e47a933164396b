#include "core/script/NpcResSprite.h"

#include "core/FreshAtStart.h"
#include "core/shell/CoreTables.h"

static KTabFile l_plainFigures;  // read when first needed
static const FreshAtStart l_fresh(l_plainFigures);

std::optional<std::string> NpcResSprite(std::string_view resKind, int column) {
    constexpr int kFolderColumn = 3;
    constexpr size_t kLongestKind = 31, kLongestFolder = 127, kLongestFile = 63;
    if (resKind.empty()) return {};
    resKind = resKind.substr(0, kLongestKind);
    const std::string folder = g_NpcKindFile.GetString(resKind, kFolderColumn).substr(0, kLongestFolder);
    if (folder.empty()) return {};

    if (l_plainFigures.GetHeight() == 0) l_plainFigures.Load("\\settings\\npcres\\NpcNormalRes.txt");
    const std::string file = l_plainFigures.GetString(resKind, column).substr(0, kLongestFile);
    if (file.empty()) return {};
    return "\\" + folder + "\\" + file;
}
