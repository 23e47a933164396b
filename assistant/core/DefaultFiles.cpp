#include "assistant/core/DefaultFiles.h"

#include "base/data/KITabFile.h"
#include "base/file/FileTools.h"
#include "base/file/KFile.h"
#include "base/file/Path.h"
#include "engine/io/Files.h"

static constexpr const char* kLists[] = {"equipName.txt",        "itemName.txt",     "itemUseName.txt",
                                         "itemDontNeedName.txt", "itemSellName.txt", "teamAvoidName.txt",
                                         "itemNameAttr.txt"};

std::string AutoLegacySettingsPath(std::string_view characterName) {
    return "du50di/autoset/" + std::to_string(g_FileName2Id(characterName)) + "_set.ini";
}

bool isFileExist(std::string_view path, bool create) {
    return g_isFileExist(path) || (create && KITabFile::CreatFile(path));
}

static void copyData(const std::string& source, std::string_view target) {
    if (g_CreateFolder(target)) KFile::Save(target, engine::asText(engine::readAsset(source)));
}

void InitAuto(std::string_view settingsPath) {
    if (!isFileExist(settingsPath, false)) copyData("auto/autobasic.ini", settingsPath);
    for (const std::string list : kLists)
        if (!isFileExist("du50di/" + list, false)) copyData("auto/" + list, "du50di/" + list);
}
