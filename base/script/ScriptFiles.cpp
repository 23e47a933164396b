/*
 * Finds a script's text by its game path, runs it, and remembers the scripts that ran out of time.
 * A read asks that memory first, then takes a loose file from the disk if its place is allowed,
 * and otherwise the shipped text. RunScriptFile passes the result code to ScriptEnded, so a script
 * that ran out of time gives no text at the next read. The host table at the end hands outside
 * names to the same functions.
 */
#include "base/script/ScriptFiles.h"

#include "base/common/KStrBase.h"
#include "base/file/KPakFile.h"
#include "base/file/Path.h"
#include "engine/io/Files.h"
#include "engine/io/Log.h"

#include <filesystem>
#include <set>

// Holds keys made by KeyOf, not paths as given. Nothing here takes an entry out again.
static std::set<std::string> l_endless;  // scripts that ran out of time

static std::string KeyOf(const std::string& path) { return g_SlashPath(g_GetPackPath(path)); }

bool MayScriptRun(const std::string& path) { return l_endless.empty() || !l_endless.contains(KeyOf(path)); }

bool ScriptEnded(const std::string& path, int code) {
    // The second part of insert's result is true only for a new key, so the warning comes once per
    // script.
    if (code == LUA_ERRTIME && !path.empty() && l_endless.insert(KeyOf(path)).second)
        engine::log(engine::LogLevel::Warning, "script", path + " ran out of time and is not run again");
    return code == 0;
}

/// Whether a place on the disk lies below the root and out of the server's reach. Scripts may trace what the server says.
static bool IsPlaceOfScripts(const std::string& place) {
    const std::filesystem::path path = place, root = g_GetRootPath();
    // Below a root "/game", "/game/settings/a.lua" gives "settings" as its first part and is
    // refused; "/other/a.lua" gives "..". An empty result counts as outside too.
    const auto inside = path.lexically_normal().lexically_relative(root.lexically_normal());
    const std::string first = inside.empty() ? ".." : g_StrLower(*inside.begin());
    return first != ".." && first != "settings" && first != "trace.log";
}

std::optional<std::string> ReadScript(const std::string& path, PackName form) {
    if (!MayScriptRun(path)) return {};
    const std::string place = g_GetDiskPath(path);
    if (IsPlaceOfScripts(place) && engine::fileSize(place) >= 0)
        return std::string(engine::asText(engine::readFile(place)));
    return KPakFile::ReadShippedText(path, form);
}

int RunScriptFile(lua_State* L, const std::string& path) {
    const auto code = ReadScript(path);
    if (!code) return LUA_ERRFILE;
    const int result = lua_dobuffer(L, code->data(), code->size(), ("@" + path).c_str());
    ScriptEnded(path, result);
    return result;
}

static std::optional<std::string> PlaceOf(std::string_view name) {
    const auto gamePath = g_GetOutsidePath(name);
    return gamePath ? std::optional(g_GetDiskPath(*gamePath)) : std::nullopt;
}

static int DoFile(lua_State* L, const char* name) {
    const auto gamePath = name ? g_GetOutsidePath(name) : std::nullopt;
    return gamePath ? RunScriptFile(L, *gamePath) : LUA_ERRFILE;
}

const lua_Host g_ScriptHost = {PlaceOf, DoFile, engine::forTerminal};
