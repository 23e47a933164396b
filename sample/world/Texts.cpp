#include "base/text/Literals.h"
#include "sample/world/Contents.h"
#include "sample/world/WorldFiles.h"

#include <algorithm>
#include <filesystem>

// "texts/packaged/..." goes beside the client as it is, "texts/game/..." into the packs, in the game's encodings.

/// The region file holds both encodings: titles of regions are TCVN3, those of servers UTF-8.
static std::string InGameEncoding(std::string_view path, std::string_view text) {
    if (!path.ends_with("qombclient.ini")) return Tcvn3(text);
    std::string mixed;
    while (!text.empty()) {
        const auto line = text.substr(0, text.find('\n') + 1);
        mixed += line.starts_with("Region_") ? Tcvn3(line) : std::string(line);
        text.remove_prefix(line.size());
    }
    return mixed;
}

static void PackText(WorldFiles& files, std::string gamePath, const engine::Bytes& bytes) {
    std::ranges::replace(gamePath, '/', '\\');
    const std::string text = InGameEncoding(gamePath, engine::asText(bytes));
    files.Pack(gamePath.starts_with("\\ui\\") ? "uisetting.pak" : "script.pak", Gbk(gamePath),
               {text.begin(), text.end()});
}

void MakeTexts(WorldFiles& files) {
    const std::string folder = SOURCE_FOLDER "/sample/world/texts/";
    constexpr std::string_view kPackaged = "packaged/", kGame = "game";
    for (const auto& entry : std::filesystem::recursive_directory_iterator(folder)) {
        if (!entry.is_regular_file()) continue;
        const std::string path = entry.path().string().substr(folder.size());
        const engine::Bytes bytes = engine::readFile(entry.path().string());
        if (path.starts_with(kPackaged))
            files.Package(path.substr(kPackaged.size()), bytes);
        else
            PackText(files, path.substr(kGame.size()), bytes);
    }
}
