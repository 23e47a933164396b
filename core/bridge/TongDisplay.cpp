/*
 * Remembers guild lines and chooses the one to show over a character. Both Remember functions
 * store a line under the character and under its guild, so one member's line can serve another.
 * Resolving tries the character, then the guild, then the list of guild names.
 * RefreshOwnGuildDisplay prefers the player's own guild data and resolves a line only when there
 * is none but the character still names a guild.
 */
#include "core/bridge/TongDisplay.h"

#include "base/file/KPakFile.h"
#include "base/file/Path.h"
#include "base/text/Translate.h"
#include "core/FreshAtStart.h"
#include "core/npc/KNpc.h"
#include "core/player/KPlayer.h"

#include <map>
#include <optional>

namespace {

/// The map that forgets its smallest key when it grows too large.
template <class Value>
struct Remembered {
    static constexpr size_t kMost = 512;
    std::map<uint32_t, Value> values;

    void Set(uint32_t key, const Value& value) {
        values[key] = value;
        // The map is sorted by key, so the first entry is the smallest, not the oldest. A new key
        // below the 512 others is itself dropped at once, so a Set does not ensure that Find
        // succeeds.
        if (values.size() > kMost) values.erase(values.begin());
    }
    const Value* Find(uint32_t key) const {
        const auto found = values.find(key);
        return found == values.end() ? nullptr : &found->second;
    }
};

struct Displays {
    Remembered<uint32_t> tongOfNpc;
    Remembered<std::string> lineOfNpc, lineOfTong;

    // The guild's line stays, as other members may still need it.
    void ForgetNpc(uint32_t npcId) {
        tongOfNpc.values.erase(npcId);
        lineOfNpc.values.erase(npcId);
    }
    void SetLine(uint32_t npcId, uint32_t tongNameId, const std::string& line) {
        lineOfNpc.Set(npcId, line);
        lineOfTong.Set(tongNameId, line);
    }
};

}  // namespace

static Displays l_displays;
static std::optional<std::map<uint32_t, std::string>> l_tongNames;  // read at the first need
static const FreshAtStart l_fresh(l_tongNames);
static const FreshAtStart l_ofServer(EndOf::Server, l_displays);

static std::string_view WithoutLineEnd(std::string_view text) {
    // For a text of nothing but line ends the search gives npos, and adding 1 wraps to 0, which
    // leaves an empty text.
    return text.substr(0, text.find_last_not_of("\r\n") + 1);
}

static const std::map<uint32_t, std::string>& TongNames() {
    if (l_tongNames) return *l_tongNames;
    // Set before reading, so that a missing file leaves an empty list and is not looked for again
    // at each call.
    l_tongNames.emplace();
    for (const std::string& line : split_str(KPakFile::ReadText("\\settings\\tongname.flt").value_or(""), "\n"))
        if (const auto name = WithoutLineEnd(line); !name.empty()) (*l_tongNames)[g_FileName2Id(name)] = name;
    return *l_tongNames;
}

std::string ComposeTongDisplayName(uint32_t tongNameId, std::string_view name) {
    if (tongNameId == 0) return {};
    const auto listed = TongNames().find(tongNameId);
    if (listed == TongNames().end()) return std::string(name);
    return name.empty() ? listed->second : listed->second + " " + std::string(name);
}

void ZqRememberLinuxTongDisplayText(uint32_t npcId, uint32_t tongNameId, std::string_view text) {
    constexpr size_t kLongest = 63;
    if (tongNameId == 0) return l_displays.ForgetNpc(npcId);
    // Ends at the first zero byte or after 63 bytes, whichever is sooner; without a zero, find
    // gives npos and 63 wins.
    const std::string line(WithoutLineEnd(text.substr(0, std::min(text.find('\0'), kLongest))));
    if (npcId == 0 || line.empty()) return;
    l_displays.tongOfNpc.Set(npcId, tongNameId);
    l_displays.SetLine(npcId, tongNameId, line);
}

void RememberNpcTongDisplay(uint32_t npcId, uint32_t tongNameId, std::string_view title) {
    if (npcId == 0) return;
    if (tongNameId == 0) return l_displays.ForgetNpc(npcId);
    l_displays.tongOfNpc.Set(npcId, tongNameId);
    // Without a listed name or a title there is no line. The character's old one must then go: its
    // guild was just set anew, and a line from a former guild would pass for the new one's.
    if (const std::string line = ComposeTongDisplayName(tongNameId, title); !line.empty())
        l_displays.SetLine(npcId, tongNameId, line);
    else
        l_displays.lineOfNpc.values.erase(npcId);
}

std::string ZqResolveLinuxPlayerTongDisplay(uint32_t npcId, uint32_t tongNameId, std::string_view name) {
    if (tongNameId == 0) return {};
    const uint32_t* const tong = l_displays.tongOfNpc.Find(npcId);
    // The character's own line counts only while it was remembered for the same guild as the one
    // asked for.
    const std::string* line = tong && *tong == tongNameId ? l_displays.lineOfNpc.Find(npcId) : nullptr;
    if (!line) line = l_displays.lineOfTong.Find(tongNameId);
    return line ? *line : ComposeTongDisplayName(tongNameId, name);
}

void RefreshOwnGuildDisplay() {
    KNpc* const own = OwnNpc();
    if (!own) return;
    const KPlayerTong& guild = ClientPlayer().m_Tong;
    if (guild.m_bInTong && guild.GetTongNameID() != 0) {
        // Membership without a name yet leaves the present line untouched.
        if (!guild.m_szName.empty()) guild.ShowOnCharacter();
        return;
    }
    if (own->m_nTongNameId == 0) return guild.ClearFromCharacter();

    const uint32_t id = own->m_dwServerId != 0 ? own->m_dwServerId : ClientPlayer().m_dwPlayerId;
    std::string line = ZqResolveLinuxPlayerTongDisplay(id, own->m_nTongNameId, {});
    if (line.empty()) return;
    if (!guild.m_szTitle.empty()) line.append(" ").append(guild.m_szTitle);
    own->m_szTongDisplay.assign(line, 0, KPlayerTong::kLongestLine);
}
