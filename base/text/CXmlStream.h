#pragma once

#include <string>
#include <string_view>

/// The short texts of windows, by key, from a packaged dictionary file: `language_mobile` names the client's own. Such
/// a file is read once. A missing file or key gives an empty text.
class CXmlStream {
public:
    /// UTF-8; for the Chinese client GB2312, where the text can be written in it.
    static std::string GetStringByKeyFromFile(const std::string& file, const std::string& key);

    /// UTF-8 for every client.
    static std::string GetStringByKeyFromFile_old(const std::string& file, const std::string& key);
};

/// The text itself when GB2312 lacks one of its characters.
std::string ConvertUtf8ToGb2312(std::string_view utf8);
