#include "startup/login/AccInfo.h"

#include "base/data/KIniFile.h"
#include "startup/login/SecretText.h"

static constexpr std::string_view kFile = "\\accinfo.ini", kSection = "info";

AccInfo::Login AccInfo::Read() {
    KIniFile ini;
    if (!ini.Load(kFile)) return {};
    return {.account = ini.GetString(kSection, "acc"), .password = OpenSecret(ini.GetString(kSection, "pas"))};
}

void AccInfo::RememberAccount(std::string_view account, std::string_view password, int map) {
    KIniFile ini;
    if (!ini.Load(kFile, true)) return;
    ini.WriteString(kSection, "acc", account);
    ini.WriteString(kSection, "pas", SealSecret(password));
    ini.WriteInteger(kSection, "map", map);
    ini.Save(kFile);
}

void AccInfo::RememberServer(int region, int server, std::string_view address) {
    KIniFile ini;
    if (!ini.Load(kFile, true)) return;
    ini.WriteInteger2(kSection, "reginfo", region, server);
    ini.WriteString(kSection, "reginfoip", address);
    ini.Save(kFile);
}

void AccInfo::RememberRole(int slot, std::string_view role) {
    KIniFile ini;
    if (!ini.Load(kFile)) return;
    ini.WriteInteger(kSection, "selno", slot);
    ini.WriteString(kSection, "role", role);
    ini.Save(kFile);
}
