#include "base/file/FileTools.h"

#include "base/common/KStrBase.h"
#include "base/file/KFile.h"
#include "base/file/Path.h"
#include "base/text/ServerTextNormalize.h"
#include "engine/io/Files.h"

bool g_isFileExist(std::string_view path) { return KFile().Open(path); }

bool g_CreateFolder(std::string_view file) { return engine::createFolders(g_ExtractFilePath(g_GetDiskPath(file))); }

/// What a table names must not put a file where the program looks for one of its own, such as its settings.
static bool IsSound(std::string_view name) {
    const auto lower = g_StrLower(std::string(name));
    return lower.ends_with(".ogg") || lower.ends_with(".wav") || lower.ends_with(".mp3");
}

std::string g_StrCopy(std::string_view name, PackName form) {
    const auto source = g_GetOutsidePath(name);  // nor lead out of the game's folder
    if (!source || !IsSound(*source)) return {};
    const auto converted = ServerTextNormalize::ConvertGbkToUtf8(*source);
    const auto path = g_GetDiskPath(converted.empty() ? *source : converted);
    if (g_isFileExist(path)) return path;

    XPackElemFileRef element;
    if (!g_pPakList->pGetFilePath(*source, element, form)) return {};
    engine::Bytes bytes(element.size);
    if (KPakList::ElemFileRead(element, bytes.data(), bytes.size()) != bytes.size()) return {};
    return g_CreateFolder(path) && KFile::Save(path, engine::asText(bytes)) ? path : std::string();
}

// --- Nothing calls these yet -----------------------------------------------------------------------------------------

bool g_FileExists(std::string_view gamePath, PackName form) {
    XPackElemFileRef element;
    return g_pPakList->pGetFilePath(gamePath, element, form) || g_isFileExist(gamePath) || engine::hasAsset(gamePath);
}
