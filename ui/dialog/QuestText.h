#pragma once

#include "base/text/EncodedText.h"
#include "base/text/RichTags.h"
#include "base/text/Translate.h"
#include "scene/text/TextRoutines.h"

/// What a quest's script has written, from the client's language to TCVN3 with normal tags.
inline std::string QuestText(const EncodedText& encoded) {
    using enum ServerTextNormalize::ZqSourceEncoding;
    constexpr int kChinese = 1;
    return ZqChatColorRuns::Normalize(
        ServerTextNormalize::ToTcvn3RichText(encoded, _clientlanguage == kChinese ? Gbk : Tcvn3));
}
