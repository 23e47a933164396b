#pragma once

#include "base/file/PackWriter.h"

#include <map>
#include <string>

using ScriptFiles = std::map<std::string, std::string>;  ///< by their paths below the script's folder

inline const std::string kActingManifest =
    "AutoManifest = {api_version = 2, schema_version = 2, shadow_only = 0, allow_engine_actions = 1}\n";
inline const std::string kIdleScript = "function Auto_OnConfig(given) config = given end function Auto_OnTick() end\n";

inline engine::Bytes ScriptPack(const ScriptFiles& files) {
    PackWriter pack;
    for (const auto& [path, code] : files) pack.Add("\\script\\auto\\" + path, code, PackMethod::Stored);
    return pack.Finish();
}

/// A script that may act. What the code does not define does nothing.
inline engine::Bytes ActingScript(const std::string& code) {
    return ScriptPack({{"manifest.lua", kActingManifest}, {"main.lua", kIdleScript + code}});
}
