/*
 * Loads and saves the settings shared with the servers as an ini file. ForEachValue is the single
 * list that ties each field to its section and key; Load and Save both walk it, and the field's
 * type picks the matching FromText or ToText. A field added to that list is therefore both read
 * and written, provided that its type has both conversions.
 */
#include "base/ClientSettings.h"

#include "base/common/Formatter.h"
#include "base/data/KIniFile.h"
#include "base/file/Path.h"
#include "engine/io/Files.h"
#include "engine/io/Log.h"

#include <algorithm>
#include <charconv>
#include <concepts>

ClientSettings g_ClientSettings;

// --- The values as texts: decimal numbers with commas between them, other texts as they stand -----------------------------

using Numbers = std::vector<uint32_t>;

static Numbers ReadNumbers(std::string_view text) {
    // An empty result also stands for an error: one bad or too large number discards the whole
    // list. A comma at the end is accepted, so "7,8," gives 7 and 8, but a blank or a sign before
    // a number is an error.
    Numbers numbers;
    while (!text.empty()) {
        uint32_t number = 0;
        const auto [end, error] = std::from_chars(text.data(), text.data() + text.size(), number);
        if (error != std::errc()) return {};
        numbers.push_back(number);
        text.remove_prefix(end - text.data());
        if (text.starts_with(',')) text.remove_prefix(1);
    }
    return numbers;
}

static std::string ToText(const std::string& text) { return text; }
// std::to_string promotes small types, so a uint8_t of 65 becomes "65" and not a letter.
static std::string ToText(std::integral auto number) { return std::to_string(number); }
static std::string ToText(const Numbers& numbers) {
    std::string text;
    for (const uint32_t number : numbers) text += (text.empty() ? "" : ",") + ToText(number);
    return text;
}
static std::string ToText(const std::array<std::pair<uint8_t, uint8_t>, 7>& swaps) {
    Numbers numbers;
    // The pairs are laid flat: {0, 17} and {3, 28} become "0,17,3,28", the order in which FromText
    // takes them apart again.
    for (const auto& [a, b] : swaps) numbers.insert(numbers.end(), {a, b});
    return ToText(numbers);
}

// False: the value is not of its kind, and the default stays.
static bool FromText(std::string_view text, std::string& out) {
    out = text;
    return true;
}

static bool FromText(std::string_view text, std::integral auto& out) {
    const Numbers numbers = ReadNumbers(text);
    // The number is tested against the field's own type, so 300 is refused for an 8-bit field
    // instead of being cut to 44.
    if (numbers.size() != 1 || !std::in_range<std::decay_t<decltype(out)>>(numbers[0])) return false;
    out = numbers[0];
    return true;
}
static bool FromText(std::string_view text, Numbers& out) {
    Numbers numbers = ReadNumbers(text);
    // An unreadable text arrives here as no numbers and fails the same test. The table is replaced
    // only afterwards, so a refused one leaves the old table whole.
    if (numbers.size() < 4) return false;
    out = std::move(numbers);
    return true;
}
static bool FromText(std::string_view text, std::array<std::pair<uint8_t, uint8_t>, 7>& out) {
    const Numbers numbers = ReadNumbers(text);
    // The size is tested first, since the maximum of an empty list is undefined. Seven pairs need
    // 14 numbers, and each must be a place from 0 to 31.
    if (numbers.size() != 2 * out.size() || std::ranges::max(numbers) >= 32) return false;
    for (size_t i = 0; i < out.size(); i++) out[i] = {numbers[2 * i], numbers[2 * i + 1]};
    return true;
}

// Every value with its place in the file.
template <class Settings, class Visit>
static void ForEachValue(Settings& settings, Visit visit) {
    // These names are the file's format: if one is changed, Load no longer finds the value in
    // existing files and the field keeps its default.
    visit("Scrambler", "Table", settings.scramblerTable);
    visit("Scrambler", "Addend", settings.scramblerAddend);
    visit("Scrambler", "KeyMask", settings.keyMask);
    visit("Scrambler", "KeyAddend", settings.keyAddend);

    visit("Check", "Walk", settings.check.walk);
    visit("Check", "Run", settings.check.run);
    visit("Check", "Skill", settings.check.skill);
    visit("Check", "TradeRequest", settings.check.tradeRequest);
    visit("Check", "DialogNpc", settings.check.dialogNpc);
    visit("Check", "MoneyMove", settings.check.moneyMove);
    visit("Check", "TradeAnswer", settings.check.tradeAnswer);

    visit("Stored", "Swaps", settings.addressSwaps);
    visit("Stored", "Mask", settings.addressMask);
    visit("Stored", "VersionStamp", settings.versionStamp);
    visit("Stored", "AcceptedStamps", settings.acceptedStamps);

    visit("Gateway", "RoleListKey", settings.roleListKey);
    visit("Gateway", "SelectRoleKey", settings.selectRoleKey);
    visit("Gateway", "SelectRoleMask", settings.selectRoleMask);
    visit("Gateway", "DeleteRolePassword", settings.deleteRolePassword);

    visit("Address", "DefaultServer", settings.defaultServer);
    visit("Address", "UpdateSetup", settings.updateSetup);
    visit("Address", "UpdateDefault", settings.updateDefault);
    visit("Address", "ApkManifest", settings.apkManifest);
    visit("Address", "ApkFolder", settings.apkFolder);
    visit("Address", "RegisterApi", settings.registerApi);
    visit("Address", "TopListPort", settings.topListPort);
}

bool ClientSettings::Load(const std::string& path) {
    engine::Bytes bytes = engine::readFile(g_GetDiskPath(path));
    // A stored file that is empty counts as missing, so the packaged one is tried then too.
    if (bytes.empty()) bytes = engine::readAsset(path);
    KIniFile file;
    if (bytes.empty() || !file.LoadText(engine::asText(bytes))) return false;
    ForEachValue(*this, [&](const char* section, const char* key, auto& value) {
        const std::string* text = file.GetValue(section, key);
        // A missing key is passed over in silence, and only an unreadable value is logged. Neither
        // makes Load fail.
        if (!text || FromText(*text, value)) return;
        engine::log(engine::LogLevel::Warning, "settings", t_sprintf("[%s] %s cannot be read", section, key));
    });
    return true;
}

bool ClientSettings::Save(const std::string& path) const {
    // The old file is not loaded first, so keys that ForEachValue does not list are not carried
    // over.
    KIniFile file;
    ForEachValue(*this, [&](const char* section, const char* key, const auto& value) {
        file.WriteString(section, key, ToText(value));
    });
    return file.Save(path);
}
