/*
 * Lays out marked-up guild text as runs of words and emoticons. Show clears the old runs, splits
 * the text at a marker left open and hands both parts to Append, which turns the pieces into text,
 * pictures and line breaks. The block is placed last, since its height is known only then.
 */
#include "ui/social/TongAnnouncement.h"

#include "base/text/Translate.h"
#include "scene/draw/Kgetinidata.h"
#include "scene/text/ZqLegacyBitmapText.h"
#include "ui/common/Captions.h"
#include "ui/common/InlineMarkup.h"
#include "ui/common/InlinePicture.h"

#include <algorithm>

using namespace engine;

static constexpr Vec2 kMiddleOfLeftEdge{12, 278};
static constexpr float kWidth = 360, kRowGap = 0;
static constexpr int kFontSize = 12;

TongAnnouncement* TongAnnouncement::create() { return make<TongAnnouncement>(kWidth, kRowGap); }

/// Its last frame; null when there is no such emoticon.
static Texture* Emoticon(std::string_view name) {
    const std::string path = InlinePicture::EmoticonPath(name);
    SPRFRAMSINFO info;
    // This first lookup is for the frame count: with 8 frames, the picture returned below is
    // number 7.
    if (path.empty() || !_getinidata.findinidata_one(path, 0, &info)) return nullptr;
    return _getinidata.findinidata_one(path, info.frame_count - 1);
}

void TongAnnouncement::Show(std::string_view text) {
    clear();
    // A picture's marker ends a colour even when it is never closed.
    const size_t behindMarkers = text.rfind(')') + 1;  // 0 without any
    // Looks for an opening marker after the last closing bracket. "ab(:x)cd(:ef" splits into
    // "ab(:x)cd" and "(:ef", and the second part starts in yellow again. With none left open, the
    // split falls at the end and the second part is empty.
    const size_t unclosed = std::min(text.find("(:", behindMarkers), text.size());
    Append(text.substr(0, unclosed));
    Append(text.substr(unclosed));
    // Growing text spreads evenly up and down: a height of 100 puts y at 278 - 50 = 228.
    setPosition(kMiddleOfLeftEdge - Vec2{0, contentSize().height / 2});
}

void TongAnnouncement::Append(std::string_view text) {
    using enum InlineMarkup::Piece::Kind;
    constexpr auto kUtf8 = ServerTextNormalize::ZqSourceEncoding::Utf8;
    for (const auto& [kind, piece, color] : InlineMarkup::Read(text, TextColor::kYellow)) {
        switch (kind) {
            case Text:
                AppendWrappedLegacyText(ZqLegacyBitmapText::TextBytesForBitmap(translate(piece), kUtf8), color,
                                        kFontSize);
                break;
            case Picture: addPicture(Emoticon(piece)); break;
            case LineEnd: newLine(); break;
        }
    }
}
