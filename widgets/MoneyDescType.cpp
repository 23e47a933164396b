#include "widgets/MoneyDescType.h"

#include "base/ClientState.h"
#include "base/text/CXmlStream.h"

std::string MoneyDescType(int kind) {
    static constexpr std::pair<int, const char*> kKeys[] = {
        {0, "CLIENT_UI_Unit_3"},  {1, "CLIENT_UI_Unit_4"},  {2, "CLIENT_UI_Unit_9"},
        {3, "CLIENT_UI_Unit_10"}, {4, "CLIENT_UI_Unit_12"}, {7, "CLIENT_UI_Unit_11"},
    };
    for (const auto& [known, key] : kKeys)
        if (known == kind) return CXmlStream::GetStringByKeyFromFile(language_mobile, key);
    return "None";
}
