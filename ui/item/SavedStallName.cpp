/*
 * Keeps a stall name per account and character in an INI section of its own. Saving marks the name
 * as TCVN3, and loading uses that mark to decide whether the text must be converted first.
 */
#include "ui/item/SavedStallName.h"

#include "base/LoginChoices.h"
#include "base/data/KIniFile.h"
#include "base/text/ServerTextNormalize.h"
#include "base/text/ZqTextEncoding.h"
#include "core/npc/KNpc.h"

#include <algorithm>

static constexpr std::string_view kFile = "\\accinfo.ini", kName = "ShopName", kEncoding = "ShopNameEncoding",
                                  kTcvn3 = "tcvn3";

static std::string SectionPart(std::string_view text) {
    constexpr size_t kLongest = 63;
    constexpr std::string_view kSyntax = "\t\n\r=[]";
    // The characters that have a meaning in an INI file are replaced, so "a=b]" becomes "a_b_" and
    // cannot break the section line.
    std::string part(text.substr(0, kLongest));
    std::ranges::replace_if(
        part, [&](char c) { return kSyntax.find(c) != kSyntax.npos; }, '_');
    return part;
}

/// Of who is playing, for another window may have logged in since; empty: nobody is.
static std::string BuildPlayerShopSection() {
    const std::string account = m_ClientChoices.Account(), role = OwnNpc() ? OwnNpc()->m_szName : "";
    return account.empty() || role.empty() ? "" : "PlayerShop." + SectionPart(account) + "." + SectionPart(role);
}

std::string LoadSavedStallName() {
    KIniFile ini;
    const std::string section = BuildPlayerShopSection();
    if (section.empty() || !ini.Load(kFile)) return {};
    const std::string name = ini.GetString(section, kName).substr(0, kLongestStallName);
    // Text without the mark that is valid UTF-8 counts as typed into the file by hand and is
    // converted; anything else is returned as it stands.
    const bool isByHand = ini.GetString(section, kEncoding) != kTcvn3 && ServerTextNormalize::IsValidUtf8(name);
    return isByHand ? ZqTextEncoding::Utf8ToTcvn3(name) : name;
}

void SaveStallName(std::string_view name) {
    KIniFile ini;
    const std::string section = BuildPlayerShopSection();
    // The file is loaded before writing, so that saving keeps its other sections. An empty name
    // leaves the older one in place.
    if (name.empty() || section.empty() || !ini.Load(kFile) || !ini.WriteString(section, kName, name)) return;
    ini.WriteString(section, kEncoding, kTcvn3);
    ini.Save(kFile);
}
