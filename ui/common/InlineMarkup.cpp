/*
 * Cuts marked-up text into runs, pictures and line ends, and rewrites the scripts' picture
 * spelling as tokens. Read cuts at the pictures, AddColoredRuns cuts what lies between them at
 * colour tags, and AddLines cuts that at line feeds; all three append to one list in reading
 * order. The pieces are views into the text that was read, so it must outlive them. A text with
 * "image[" in it has to go through ExpandImageReferences before Read, which knows only the "(:"
 * form.
 */
#include "ui/common/InlineMarkup.h"

#include "base/common/KStrBase.h"
#include "base/text/EncodedText.h"
#include "scene/draw/Kgetinidata.h"
#include "ui/common/InlinePicture.h"

#include <algorithm>
#include <charconv>
#include <optional>

using engine::Color;

namespace InlineMarkup {

static constexpr size_t npos = std::string_view::npos;

/// What follows the first `count` bytes, if there are so many.
static std::string_view After(std::string_view text, size_t count) { return text.substr(std::min(count, text.size())); }

// --- Runs, pictures and line ends ------------------------------------------------------------------------------------

Color ColorOfName(std::string_view name) {
    constexpr size_t kCyan = 7;
    const int named = getColorIndex(name);
    // A known colour word wins over a number. A row past the end of the table falls back to row 7,
    // as does an empty name.
    const size_t row = name.empty() ? kCyan : named >= 0 ? size_t(named) : g_Atoui(name);
    const LegacyColorWord& word = LegacyColorWordTable[row < LegacyColorWordTable.size() ? row : kCyan];
    return {word.red, word.green, word.blue};
}

static void AddLines(std::vector<Piece>& pieces, std::string_view text, Color color) {
    while (!text.empty()) {
        const std::string_view line = text.substr(0, text.find('\n'));
        if (!line.empty()) pieces.push_back({Piece::Kind::Text, line, color});
        // The line is shorter than the text only when a line feed follows it, so "a\n\nb" gives a,
        // two line ends and b, and a last line without one adds none.
        if (line.size() < text.size()) pieces.push_back({Piece::Kind::LineEnd, {}, {}});
        text = After(text, line.size() + 1);
    }
}

static void AddColoredRuns(std::vector<Piece>& pieces, std::string_view text, Color plain) {
    constexpr std::string_view kOpen = "<c=", kClose = "<c>";
    for (size_t open; (open = text.find(kOpen)) != npos;) {
        AddLines(pieces, text.substr(0, open), plain);
        text.remove_prefix(open + kOpen.size());
        const size_t nameEnd = text.find('>');
        if (nameEnd == npos) return AddLines(pieces, After(text, 1), plain);
        const Color color = ColorOfName(text.substr(0, nameEnd));
        text.remove_prefix(nameEnd + 1);
        // Without a "<c>" the span reaches to the end of this stretch, which Read has already cut
        // at the next picture.
        const std::string_view span = text.substr(0, text.find(kClose));
        AddLines(pieces, span, color);
        text = After(text, span.size() + kClose.size());
    }
    AddLines(pieces, text, plain);
}

std::vector<Piece> Read(std::string_view text, Color plain) {
    constexpr std::string_view kOpen = "(:";
    std::vector<Piece> pieces;
    // Both marks must be found: in "(:12) a (:3" the second picture has no end, so the loop stops
    // and the rest is read as text.
    for (size_t open, close; (open = text.find(kOpen)) != npos && (close = text.find(')', open)) != npos;) {
        AddColoredRuns(pieces, text.substr(0, open), plain);
        const std::string_view token = text.substr(0, close).substr(open + kOpen.size());
        if (!token.empty()) pieces.push_back({Piece::Kind::Picture, token, {}});
        text.remove_prefix(close + 1);
    }
    AddColoredRuns(pieces, text, plain);
    return pieces;
}

std::string PlainText(std::string_view text) {
    std::string plain;
    for (const Piece& piece : Read(text)) {
        if (piece.kind == Piece::Kind::Text) plain += piece.text;
        if (piece.kind == Piece::Kind::LineEnd) plain += '\n';
    }
    return plain;
}

// --- Pictures --------------------------------------------------------------------------------------------------------

namespace {

struct ImageReference {
    uint16_t frame = 0;
    std::string_view path;
};

/// The one with which a text in lower case begins.
std::optional<ImageReference> ReadImageReference(std::string_view text) {
    constexpr std::string_view kOpen = "image[", kExtension = ".spr";
    // The bracket may stand at index 32 at the latest, and ".spr" must end within the first 239
    // bytes of the path. Otherwise the text is no reference and is copied as it stands.
    constexpr size_t kFarthestBracket = 32, kLongestPath = 239;
    if (!text.starts_with(kOpen)) return {};
    const size_t bracket = text.substr(0, kFarthestBracket + 1).find(']');
    if (bracket == npos) return {};
    const std::string_view colon = SkipBlanks(text.substr(bracket + 1));
    if (!colon.starts_with(':')) return {};
    const std::string_view path = SkipBlanks(colon.substr(1)).substr(0, kLongestPath);
    const size_t extension = path.find(kExtension);
    if (extension == npos) return {};

    ImageReference reference{.path = path.substr(0, extension + kExtension.size())};
    const std::string_view numbers = text.substr(0, bracket).substr(kOpen.size());
    const size_t comma = numbers.rfind(',');
    // The frame is the last number in the brackets: 3 for "[0,3]" and also for "[3]".
    const std::string_view last = SkipBlanks(comma == npos ? numbers : numbers.substr(comma + 1));
    std::from_chars(last.data(), last.data() + last.size(), reference.frame);  // stays 0 for what is no such number
    return reference;
}

}  // namespace

std::string ExpandImageReferences(std::string_view text) {
    // Tags are matched in lower case, but the output is copied from the original text. This works
    // only while g_StrLower keeps each byte at its place, because offsets found in one string are
    // used in the other.
    const std::string lower = g_StrLower(std::string(text));
    std::string expanded;
    for (size_t at = 0; at < text.size();) {
        const auto reference = ReadImageReference(std::string_view(lower).substr(at));
        if (!reference) {
            expanded += text[at++];
            continue;
        }
        // The path is a view into the lower-case copy, so its distance from the start is also its
        // place in the original. "IMAGE[0,3]:\Spr\A.spr" becomes "(:3|\Spr\A.spr)", with its
        // capitals kept.
        const size_t pathAt = reference->path.data() - lower.data();
        expanded += "(:" + std::to_string(reference->frame) + '|';
        expanded.append(text.substr(pathAt, reference->path.size())) += ')';
        at = pathAt + reference->path.size();
    }
    return expanded;
}

engine::Texture* StillPicture(std::string_view token) {
    const InlinePicture::Token picture = InlinePicture::Read(token);
    SPRFRAMSINFO info;
    // Looking up frame 0 shows that the sprite exists and fills in its frame count.
    engine::Texture* const first = picture.path.empty() ? nullptr : _getinidata.findinidata_one(picture.path, 0, &info);
    if (!first) return nullptr;
    const int last = std::max(info.frame_count - 1, 0);
    // A number in the token wins, even for an emoticon. With 5 frames, a 9 is held at 4, and an
    // emoticon without a number also gets 4.
    const int frame = std::min(picture.frame.value_or(picture.emoticon ? last : 0), last);
    engine::Texture* const wanted = _getinidata.findinidata_one(picture.path, frame);
    return wanted ? wanted : first;
}

}  // namespace InlineMarkup
