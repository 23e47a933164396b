/*
 * Looks a window text up by file and key, and only for client language 1 recodes the UTF-8 result
 * to GB2312.
 */
#include "base/text/CXmlStream.h"

#include "base/text/Iconv.h"
#include "base/text/Translate.h"
#include "engine/io/Dictionary.h"

std::string CXmlStream::GetStringByKeyFromFile(const std::string& file, const std::string& key) {
    std::string text = GetStringByKeyFromFile_old(file, key);
    return _clientlanguage == 1 ? ConvertUtf8ToGb2312(text) : text;
}

std::string CXmlStream::GetStringByKeyFromFile_old(const std::string& file, const std::string& key) {
    const engine::Dictionary* texts = engine::dictionary(file);
    if (!texts) return "";
    const auto found = texts->find(key);
    return found == texts->end() ? "" : found->second;
}

std::string ConvertUtf8ToGb2312(std::string_view utf8) {
    // The conversion is all or nothing: one character without a GB2312 form leaves the whole text
    // in UTF-8.
    return ConvertEncoding(utf8, "UTF-8", "GB2312").value_or(std::string(utf8));
}
