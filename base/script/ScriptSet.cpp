/*
 * Loads event scripts into numbered slots and finds them by the id of their path. The start-up
 * function clears if asked, scans a folder if asked, then goes through the list file. Both ways
 * end in LoadScript, which fills the slot at nCurrentScriptNum and enters it in the map. The
 * counter, the slots and the map belong together: clearing closes the scripts but keeps their
 * slots for the next round.
 */
#include "base/script/ScriptSet.h"

#include "base/common/KStrBase.h"
#include "base/data/KTabFile.h"
#include "base/file/Path.h"
#include "engine/io/Log.h"

#include <algorithm>
#include <deque>
#include <filesystem>
#include <unordered_map>
#include <vector>

std::span<const TLua_Funcs> g_ScriptFunctions;
uint32_t nCurrentScriptNum = 0;

// Adding at the end of a deque does not move its elements, so the pointers in g_ScriptMap stay
// good as it grows.
static std::deque<KLuaScript> g_ScriptSet;  // the slots: made when first used, at fixed places
static std::unordered_map<uint32_t, KLuaScript*> g_ScriptMap;

KLuaScript* g_GetScript(uint32_t id) {
    const auto found = g_ScriptMap.find(id);
    return found == g_ScriptMap.end() ? nullptr : found->second;
}

KLuaScript* g_GetScript(std::string_view path) { return g_GetScript(g_FileName2Id(path)); }

bool LoadScript(const std::string& path) {
    if (path.empty() || nCurrentScriptNum >= kMostScripts) return false;
    while (g_ScriptSet.size() <= nCurrentScriptNum) g_ScriptSet.emplace_back();
    KLuaScript& script = g_ScriptSet[nCurrentScriptNum];
    script.Exit();  // what an earlier script left in the slot
    if (!script.Init()) return false;
    // Comes before Load, so that the functions are there when the script's own code runs.
    script.RegisterFunctions(g_ScriptFunctions);
    script.SetScriptName(path);
    if (!script.Load(path)) {
        // The counter has not moved yet, so the next load takes this slot again.
        script.Exit();
        return false;
    }
    // A path loaded before now leads to the new slot: first in slot 3, then in slot 7, its id
    // finds 7.
    g_ScriptMap[g_FileName2Id(path)] = &script;
    nCurrentScriptNum++;
    return true;
}

bool LoadScriptInDirectory(const std::string& folder) {
    std::error_code error;
    std::vector<std::string> files;
    std::filesystem::recursive_directory_iterator entry(folder, error), end;
    if (error) return false;
    // After an error the iterator equals the end: the walk stops, and the files found so far are
    // still loaded.
    for (; entry != end; entry.increment(error)) {
        const std::string file = entry->path();
        if (entry->is_regular_file(error) && g_StrLower(file).ends_with(".lua")) files.push_back(file);
    }
    std::ranges::sort(files);  // the same slots on every machine

    const std::string root = g_GetRootPath();
    for (const std::string& file : files) {
        // With the root "/game", "/game/script/A.lua" becomes "\script\a.lua", the form that ids
        // are made from.
        std::string path = g_StrLower(file.starts_with(root) ? file.substr(root.size()) : file);
        std::ranges::replace(path, '/', '\\');
        if (!LoadScript(path)) engine::log(engine::LogLevel::Warning, "script", "-----加载" + path + "文件出错------");
    }
    return true;
}

uint32_t g_IniScriptEngine(std::string_view folder, bool scan, bool clear) {
    if (clear) {
        nCurrentScriptNum = 0;
        ClearAllScript();
    }
    g_SetFilePath("\\");
    if (scan) LoadScriptInDirectory(g_GetDiskPath(folder));
    KTabFile list;
    list.Load(std::string(folder) + "\\script.txt");
    for (int row = 1; row <= list.GetHeight(); row++) {
        const std::string path = g_StrLower(list.GetString(row, 1));
        if (path.find(".lua") != std::string::npos) LoadScript(path);
    }
    return nCurrentScriptNum;
}

void ClearAllScript() {
    for (const auto& [id, script] : g_ScriptMap) script->Exit();
    g_ScriptMap.clear();
}

// --- Nothing calls these yet -----------------------------------------------------------------------------------------

uint32_t ReLoadScript(std::string_view path) {
    if (path.empty()) return 0;
    const std::string lower = g_StrLower(std::string(path));
    // Taken out first, so that after a failed load the id finds nothing instead of the old script.
    UnLoadScript(g_FileName2Id(lower));
    LoadScript(lower);
    return nCurrentScriptNum;
}

void UnLoadScript(uint32_t id) { g_ScriptMap.erase(id); }

uint32_t ReLoadAllScript() {
    ClearAllScript();
    // The second clearing finds an empty map; what it adds is to set the counter back to 0.
    return g_IniScriptEngine("\\script", true, true);
}

std::unique_ptr<KLuaScript> LoadCachedScript(const std::string& path) {
    auto script = std::make_unique<KLuaScript>();
    if (!script->Init() || !script->Load(path)) return nullptr;
    return script;
}
