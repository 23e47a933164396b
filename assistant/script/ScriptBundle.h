#pragma once

#include "assistant/script/Sandbox.h"

#include <string>
#include <string_view>
#include <vector>

struct XPackElemFileRef;

/// The assistant's script: a manifest, the modules that it lists and a main file, all below one folder. They come out of one
/// pack, or else are all files.
class ScriptBundle {
public:
    static constexpr std::string_view kRoot = "\\script\\auto\\", kManifest = "manifest.lua";
    static constexpr int kApiVersion = 2, kSchemaVersion = 2;

    static bool IsSafeRelativeScriptPath(std::string_view path);
    static std::string BuildCanonicalPath(std::string_view path);  ///< as packs know it; empty for one that is not safe

    ScriptError Load(Sandbox&);  ///< finds them and runs each

    /// The manifest asks for it, and none of them lies in the writable folder, where anybody could have put it.
    bool MayAct() const { return m_AllowEngineActions && !m_LooseFile && (m_PakIndex >= 0 || m_PackagedAsset); }
    int ModuleCount() const { return static_cast<int>(m_Modules.size()); }

private:
    ScriptError LoadPakScript(Sandbox&, std::string_view path, size_t maxBytes);
    ScriptError ReadFromPack(XPackElemFileRef&, size_t maxBytes, std::string& code);
    ScriptError ReadFromFile(const std::string& path, size_t maxBytes, std::string& code);
    ScriptError ReadManifest(lua_State*);
    ScriptError ReadModules(lua_State*);

    bool m_AllowEngineActions = false;
    std::string m_MainPath = "main.lua";
    std::vector<std::string> m_Modules;

    int m_PakIndex = -1;
    bool m_LooseFile = false, m_PackagedAsset = false;
    size_t m_LoadedBytes = 0;

    // Nothing calls these yet.
public:
    std::string_view GetScriptSourceName() const;
};
