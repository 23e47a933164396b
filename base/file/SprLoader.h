#pragma once

#include "base/file/KPakList.h"
#include "base/file/KSprFile.h"

#include <optional>
#include <string>
#include <string_view>
#include <vector>

/// Finds a sprite in the packs, then loose or packaged. Names found nowhere are remembered until the packs change, so asking
/// for a missing picture in every frame costs nothing.
std::optional<KSprFile> SprGetHeader(std::string_view name, PackName form = PackName::Any);

/// One frame of a split sprite, its SPRFRAME first; empty when it cannot be read, which also shows a message. The frames of
/// other sprites are KSprFile::Frame.
engine::Bytes SprGetFrame(const KSprFile& sprite, int frame);

// Nothing calls these yet.
std::vector<std::string> SprMissedNames();  ///< of the sprites that were found nowhere, in lower case
