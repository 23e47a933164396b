#include "ui/common/InlinePicture.h"

#include "base/common/KStrBase.h"
#include "base/file/Path.h"
#include "base/text/Literals.h"
#include "engine/node/Sprite.h"
#include "scene/draw/Kgetinidata.h"
#include "ui/common/Captions.h"

#include <algorithm>

namespace InlinePicture {

static constexpr size_t kLongestPath = 255;

/// Empty when it is too long or leads out of the root.
static std::string SafePath(std::string path) {
    if (path.size() > kLongestPath) return {};
    std::ranges::replace(path, '/', '\\');
    return g_GetOutsidePath(path).value_or("");
}

static std::string InEmoticonFolder(std::string_view name) {
    static const std::string kFolder = Gbk("\\spr\\ui3\\表情\\");
    const std::string path = SafePath(kFolder + std::string(name) + ".spr");
    const bool lacksZero = name.size() == 1 && ExactNumber(name) && !_getinidata.findinidata_one(path, 0);
    return lacksZero ? InEmoticonFolder("0" + std::string(name)) : path;
}

/// A bar would lead out of the folder too: when the path is read as a token, all before it is taken for a frame.
std::string EmoticonPath(std::string_view name) {
    return name.empty() || name.find_first_of("/\\|") != name.npos ? "" : InEmoticonFolder(name);
}

Token Read(std::string_view token) {
    Token read;
    if (const size_t bar = token.find('|'); bar != token.npos) {
        read.frame = ExactNumber(token.substr(0, bar));
        token.remove_prefix(bar + 1);
    }
    if (token.empty()) return read;
    read.emoticon =
        g_StrLower(std::string(token)).find(".spr") == std::string::npos && token[0] != '\\' && token[0] != '/';
    read.path = read.emoticon ? InEmoticonFolder(token) : SafePath(std::string(token));
    return read;
}

engine::Sprite* loadInlineImage(std::string_view token) {
    const Token read = Read(token);
    if (read.path.empty()) return nullptr;
    SPRFRAMSINFO info;
    engine::Texture* texture = _getinidata.findinidata_one(read.path, read.frame.value_or(0), &info);
    if (texture && !read.frame && info.frame_count > 1)
        texture = _getinidata.findinidata_one(read.path, info.frame_count - 1);
    return engine::Sprite::create(texture);
}

}  // namespace InlinePicture
