/*
 * Encodes a typed chat text for sending and finds where it may be cut to stay within a byte limit.
 */
#include "ui/chat/ZqLegacyWireText.h"

#include "base/text/EncodedText.h"
#include "base/text/ZqTextEncoding.h"
#include "scene/text/TextRoutines.h"

#include <algorithm>

namespace ZqLegacyWireText {

std::string EncodeUtf8(std::string_view typed, size_t limit) {
    std::string wire(TEncodeText(ZqTextEncoding::Utf8ToTcvn3(ExpandFaceTokens(typed))).bytes());
    wire.resize(SafeEncodedPrefixLength(wire, limit));
    return wire;
}

size_t SafeEncodedPrefixLength(std::string_view wire, size_t limit) {
    if (wire.size() <= limit) return wire.size();
    // Looks for the last link that begins within the limit. If its ">" lies beyond or is absent,
    // the cut moves to the link's start: with a limit of 10, a link from 6 to 14 lowers it to 6.
    if (const size_t link = limit > 0 ? wire.rfind("<item=", limit - 1) : wire.npos;
        link != wire.npos && wire.find('>', link) >= limit)
        limit = link;

    size_t length = 0;
    // A step of at least 1 keeps the loop moving even where the record length is 0.
    for (size_t step; length + (step = std::max<size_t>(EncodedRecordLength(wire, length), 1)) <= limit;)
        length += step;
    return length;
}

}  // namespace ZqLegacyWireText
