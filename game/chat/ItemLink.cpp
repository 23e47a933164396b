#include "game/chat/ItemLink.h"

std::string KItemLink_Bak::ReplaceBrackets(std::string_view line) const {
    const size_t begin = line.find('<');
    if (begin == line.npos) return std::string(line);
    const size_t end = line.find('>', begin);
    return std::string(line.substr(0, begin))
        .append(text.empty() ? name : text)
        .append(line.substr((end == line.npos ? begin : end) + 1));
}

std::string KItemLink_Bak::PutInto(std::string_view line) const {
    return line.find('<') == line.find("<item=") ? std::string(line) : ReplaceBrackets(line);
}
