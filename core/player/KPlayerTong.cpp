/*
 * Keeps the client's record of the player's guild in step with what the server reports, and puts
 * the guild's line, rank, name id and camp on the own character. Founding a guild, being admitted
 * and the full state message all go through Join, which fills the fields they share. Leaving sends
 * its notice while the old rank is still known, then sets the whole membership back to its
 * defaults and wipes the character's guild line. The own character may be absent, so each access
 * checks for null.
 */
#include "core/player/KPlayerTong.h"

#include "base/file/Path.h"
#include "base/text/CoreStrings.h"
#include "core/changes/CoreDataChanged.h"
#include "core/changes/PlayerChanges.h"
#include "core/changes/TongChanges.h"
#include "core/player/KPlayer.h"
#include "core/protocol/Characters.h"
#include "core/shell/SystemMessage.h"
#include "net/PacketReader.h"

using namespace CoreDataChangedId;

/// Founding or joining a guild sets both camps, in a party too.
static void SetBothCamps(int camp) {
    if (KNpc* const own = OwnNpc()) own->m_cCamp = own->m_cCurrentCamp = static_cast<NpcCamp>(camp);
}

void KPlayerTong::SetTongNameID(uint32_t id) {
    // The ids must be compared before the new one is stored. The same guild reported again keeps
    // its wars.
    if (id != m_dwNameId) m_Wars.clear();
    m_dwNameId = id;
}

void KPlayerTong::Join(std::string_view name, TongFigure figure, int camp, std::string_view title,
                       std::string_view master) {
    m_bInTong = true;
    m_szName = name;
    m_nFigure = figure;
    m_nCamp = camp;
    m_szTitle = title;
    m_szMasterName = master;
    SetTongNameID(g_CheckFileExist(name));
}

void KPlayerTong::Create(int camp, std::string_view name) {
    Join(name, TongFigure::Master, camp, {}, OwnName());
    // Join does not touch the war info, so it is reset here for the new guild.
    m_WarInfo = {};
    SetBothCamps(camp);
    ShowSystemMessage(strCoreInfo["MSG_TONG_CREATE_SUCCESS"]);
    CoreDataChanged(PlayerDataRefresh{});
}

bool KPlayerTong::AddTong(int camp, std::string_view name, std::string_view title, std::string_view master) {
    // Refused before any field is touched, so a bad camp or an empty name leaves the present state
    // whole.
    if (!IsTongCamp(camp) || name.empty()) return false;
    Join(name, TongFigure::Member, camp, title, master);
    SetBothCamps(camp);
    ShowSystemMessage(strCoreInfo["MSG_TONG_ADD_SUCCESS"]);
    return true;
}

void KPlayerTong::SetSelfInfo(std::span<const uint8_t> message) {
    constexpr size_t kNameField = 32;
    PacketReader in(message);
    const bool inTong = in.at(4).u8() != 0;
    const TongFigure figure{in.u8()};
    const int camp = in.u8(), level = in.u8(), memberCount = in.at(10).i32();
    const std::string_view name = in.text(kNameField), title = in.text(kNameField), master = in.text(kNameField);
    const int money = in.at(370).i32();
    // All reads come before this check, so a message that is too short changes nothing, even if it
    // says that the player has no guild.
    if (!in.ok()) return;
    if (!inTong) return Leave();

    // Must run before Join, which overwrites m_nFigure. The first report of a guild is no change
    // of rank.
    if (m_bInTong && figure != m_nFigure) ShowSystemMessage(strCoreInfo["MSG_TONG_CHANGE_LEVEL"]);
    Join(name, figure, camp, title, master);
    m_nLevel = level;
    m_nMoney = money;
    m_nMemberCount = memberCount;
    GiveCampToCharacter(camp);
    if (!name.empty()) ShowOnCharacter();
    CoreDataChanged(PlayerDataRefresh{});
    CoreDataChanged(TongRefresh{});
}

void KPlayerTong::Leave() {
    constexpr int kLeft = 3;
    if (m_bInTong) {
        // The flag falls before the notice goes out, so GetTongName is already empty by then,
        // while m_nFigure keeps the old rank for valueA until Clear.
        m_bInTong = false;
        CoreDataChanged(TongRefresh{{.name = std::string(OwnName().substr(0, KUiPlayerItem::kLongestName)),
                                     .kind = kLeft,
                                     .valueA = static_cast<int>(m_nFigure)}});
        ShowSystemMessage(strCoreInfo["MSG_TONG_NOT_JOIN"]);
        GiveCampToCharacter(static_cast<int>(NpcCamp::Free));
    }
    Clear();
    ClearFromCharacter();
    CoreDataChanged(PlayerDataRefresh{});
}

void KPlayerTong::OpenCreateInterface() const { CoreDataChanged(TongCreateSheet{}); }

bool KPlayerTong::ShowOnCharacter() const {
    KNpc* const own = OwnNpc();
    if (!own || (!m_bInTong && m_szName.empty())) return false;
    // In a guild whose name is still empty the line stays as it was, but figure and name id are
    // set all the same.
    if (!m_szName.empty()) {
        std::string& line = own->m_szTongDisplay = m_szName;
        if (!m_szTitle.empty()) line.append(" ").append(m_szTitle);
        // The limit covers name, blank and title together: 40 and 30 bytes make 71, cut to 63.
        if (line.size() > kLongestLine) line.resize(kLongestLine);
    }
    own->m_nTongFigure = m_nFigure;
    own->m_nTongNameId = m_dwNameId;
    return true;
}

void KPlayerTong::ClearFromCharacter() const {
    KNpc* const own = OwnNpc();
    if (!own) return;
    own->m_szTongDisplay.clear();
    own->m_nTongFigure = TongFigure::None;
    own->m_nTongNameId = 0;
}

void KPlayerTong::GiveCampToCharacter(int camp) const {
    KNpc* const own = OwnNpc();
    if (!own) return;
    own->SetCamp(static_cast<NpcCamp>(camp));
    if (!ClientPlayer().m_Team.m_bInTeam) own->RestoreCurrentCamp();
}
