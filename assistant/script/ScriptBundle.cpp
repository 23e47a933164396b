/*
 * Finds the script files, checks their paths and sizes, and runs them in a sandbox: first the
 * manifest, then the modules in their listed order, then the main file. The manifest is itself a
 * script, and `ReadManifest` reads the `AutoManifest` table that it leaves behind. The first file
 * fixes the source for the rest: after a pack, plain files are refused, and after a plain file,
 * packs are no longer asked. `Load` is meant for a new object, as the modules, the byte count and
 * the source flags are never reset.
 */
#include "assistant/script/ScriptBundle.h"

#include "base/file/KPakList.h"
#include "base/file/Path.h"
#include "engine/io/Files.h"

#include <algorithm>
#include <cmath>
#include <strings.h>

static constexpr size_t kMostManifestBytes = 64 << 10, kMostScriptBytes = 256 << 10, kMostBytes = 1 << 20;
static constexpr int kMostModules = 32;
static constexpr const char* kTooLarge = "Auto Lua script size limit exceeded";

bool ScriptBundle::IsSafeRelativeScriptPath(std::string_view path) {
    constexpr std::string_view kEnding = ".lua",
                               kAllowed = "ABCDEFGHIJKLMNOPQRSTUVWXYZabcdefghijklmnopqrstuvwxyz0123456789-./\\_";
    constexpr size_t kLongest = 383;
    // The size check comes first because the last test steps back four characters from the end.
    // Two dots are refused anywhere, so `a..b.lua` fails too, while `ui/Main.LUA` passes, as case
    // does not count in the ending.
    return path.size() >= kEnding.size() && path.size() <= kLongest && SkipSeparators(path) == path &&
           path.find_first_not_of(kAllowed) == path.npos && path.find("..") == path.npos &&
           strncasecmp(path.end() - kEnding.size(), kEnding.data(), kEnding.size()) == 0;
}

std::string ScriptBundle::BuildCanonicalPath(std::string_view path) {
    if (!IsSafeRelativeScriptPath(path)) return {};
    // For example, `lib/nav.lua` becomes `\script\auto\lib\nav.lua`.
    std::string full = std::string(kRoot).append(path);
    std::ranges::replace(full, '/', '\\');
    return full;
}

ScriptError ScriptBundle::Load(Sandbox& sandbox) {
    if (auto error = LoadPakScript(sandbox, kManifest, kMostManifestBytes)) return error;
    // Preset, so that an error that cuts `ReadManifest` short still counts as a failure.
    ScriptError flaw = "unknown Auto Lua error";
    sandbox.Protect([&](lua_State* L) { flaw = ReadManifest(L); });
    if (flaw) return flaw;
    for (const std::string& module : m_Modules)
        if (auto error = LoadPakScript(sandbox, module, kMostScriptBytes)) return error;
    return LoadPakScript(sandbox, m_MainPath, kMostScriptBytes);
}

// --- One file --------------------------------------------------------------------------------------------------------

ScriptError ScriptBundle::LoadPakScript(Sandbox& sandbox, std::string_view path, size_t maxBytes) {
    const std::string fullPath = BuildCanonicalPath(path);
    if (fullPath.empty()) return "invalid Auto Lua script path";
    // What is left of the total limits the file too: after 900 KiB, a module may have 124 KiB
    // instead of 256. The difference cannot drop below zero, since a file larger than the rest is
    // refused.
    maxBytes = std::min(maxBytes, kMostBytes - m_LoadedBytes);

    XPackElemFileRef element;
    const bool isPacked = !m_LooseFile && !m_PackagedAsset && g_pPakList->pGetFilePath(fullPath, element);
    std::string code;
    if (auto error = isPacked ? ReadFromPack(element, maxBytes, code) : ReadFromFile(fullPath, maxBytes, code))
        return error;
    m_LoadedBytes += code.size();
    return sandbox.RunChunk(code, fullPath);
}

ScriptError ScriptBundle::ReadFromPack(XPackElemFileRef& element, size_t maxBytes, std::string& code) {
    if (m_PakIndex >= 0 && m_PakIndex != element.packNumber) return "Auto Lua bundle spans multiple pak files";
    m_PakIndex = element.packNumber;
    if (element.size < 1 || element.size > maxBytes) return kTooLarge;
    code.resize(element.size);
    if (KPakList::ElemFileRead(element, code.data(), code.size()) != code.size())
        return "cannot read Auto Lua script from pak";
    return {};
}

ScriptError ScriptBundle::ReadFromFile(const std::string& path, size_t maxBytes, std::string& code) {
    if (m_PakIndex >= 0) return "Auto Lua selected PAK is missing a module";
    const std::string file = engine::assetPath(path);
    const int64_t size = engine::fileSize(file);
    if (size < 1)
        return m_LooseFile || m_PackagedAsset ? "Auto Lua resource bundle is missing a module"
                                              : "missing Auto Lua loose resource";
    if (std::cmp_greater(size, maxBytes)) return kTooLarge;

    code = engine::asText(engine::readFile(file));
    if (code.empty()) return "missing Auto Lua script: " + path;
    if (std::ssize(code) != size) return "Auto Lua loose resource size changed while reading";
    // An empty storage path has to be ruled out because every path starts with an empty text. One
    // file from the writable folder sets `m_LooseFile` for good, and `MayAct` then answers false.
    const bool isWritable = !engine::storage().empty() && file.starts_with(engine::storage());
    (isWritable ? m_LooseFile : m_PackagedAsset) = true;
    return {};
}

// --- The manifest ----------------------------------------------------------------------------------------------------

/// Pushes a field of the manifest, which lies at the bottom of the stack, and answers its type.
static int PushField(lua_State* L, const char* key) {
    // The values pile up on the stack, but the manifest stays at index 1.
    lua_pushstring(L, key);
    lua_rawget(L, 1);
    return lua_type(L, -1);
}

// The fraction is dropped, so 2.5 passes for version 2.
static bool IsVersion(lua_State* L, int version) { return std::trunc(lua_tonumber(L, -1)) == version; }

static bool ReadSwitch(lua_State* L, const char* key, bool otherwise) {
    PushField(L, key);
    return lua_isnumber(L, -1) ? lua_tonumber(L, -1) != 0 : otherwise;
}

ScriptError ScriptBundle::ReadManifest(lua_State* L) {
    lua_getglobal(L, "AutoManifest");
    if (!lua_istable(L, 1)) return "manifest.lua must define AutoManifest table";
    if (PushField(L, "api_version") != LUA_TNUMBER) return "AutoManifest.api_version is missing";
    if (!IsVersion(L, kApiVersion)) return "unsupported Auto Lua api_version";
    if (PushField(L, "schema_version") != LUA_TNUMBER || !IsVersion(L, kSchemaVersion))
        return "unsupported Auto Lua schema_version";
    // Acting takes both fields: `shadow_only` given as 0 and `allow_engine_actions` as another
    // number. Where either is missing or no number, the script stays in shadow.
    m_AllowEngineActions = !ReadSwitch(L, "shadow_only", true) && ReadSwitch(L, "allow_engine_actions", false);

    PushField(L, "main");
    // Without this field the default `main.lua` stays. Lua takes a number for a string as well,
    // but it then fails the path check for want of the ending.
    if (lua_isstring(L, -1)) m_MainPath = lua_tostring(L, -1);
    if (!IsSafeRelativeScriptPath(m_MainPath)) return "invalid AutoManifest.main path";
    return ReadModules(L);
}

ScriptError ScriptBundle::ReadModules(lua_State* L) {
    if (PushField(L, "modules") == LUA_TNIL) return {};
    if (!lua_istable(L, -1)) return "AutoManifest.modules must be a table";
    const int count = lua_getn(L, -1);
    if (count > kMostModules) return "AutoManifest.modules exceeds the module limit";
    for (int row = 1; row <= count; row++) {
        lua_rawgeti(L, -1, row);
        // A row that is no string becomes an empty path, which the check below refuses. The text
        // is copied before the pop, after which Lua may free it, and the pop brings the table back
        // to the top for the next row.
        m_Modules.emplace_back(lua_isstring(L, -1) ? lua_tostring(L, -1) : "");
        lua_pop(L, 1);
        if (!IsSafeRelativeScriptPath(m_Modules.back())) return "AutoManifest.modules contains an invalid path";
    }
    return {};
}

// --- Nothing calls these yet -----------------------------------------------------------------------------------------

std::string_view ScriptBundle::GetScriptSourceName() const {
    return m_LooseFile ? "loose_file" : m_PackagedAsset ? "bundled_asset" : m_PakIndex < 0 ? "none" : "pak";
}
