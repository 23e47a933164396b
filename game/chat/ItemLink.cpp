#include "game/chat/ItemLink.h"

std::string KItemLink_Bak::PutInto(std::string_view line) const {
    const size_t begin = line.find('<');
    if (begin == line.npos || line.substr(begin).starts_with("<item=")) return std::string(line);
    const size_t end = line.find('>', begin);
    return std::string(line.substr(0, begin))
        .append(text.empty() ? name : text)
        .append(line.substr((end == line.npos ? begin : end) + 1));
}
