// Nothing calls these yet.

#include "game/StoredFiles.h"

#include "base/file/FileTools.h"
#include "base/file/KFile.h"
#include "engine/io/Files.h"

static std::string FromRoot(std::string_view name) { return "/" + std::string(name); }

bool isFileExist(std::string_view name) { return !name.empty() && g_isFileExist(FromRoot(name)); }

void copyData(std::string_view name) { KFile::Save(FromRoot(name), engine::asText(engine::readAsset(name))); }
