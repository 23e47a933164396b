#pragma once

#include "core/protocol/GuildWarCache.h"
#include "core/records/TongRecords.h"

#include <cstdint>
#include <map>
#include <span>
#include <string>
#include <string_view>

constexpr bool IsTongCamp(int camp) { return camp >= 1 && camp <= 3; }

/// Nothing calls this yet: who holds a city in the war of guilds.
struct AttAckInfo {
    std::string mapText;  ///< holds the name of the city's map
    std::string name, text;
    int number = 0;
};

/// The own guild's part in that war.
struct TongWarInfo {
    int map = 0;
    std::string text = "\uFFFD\uFFFD\uFFFD\uFFFD";  ///< the placeholder that the map windows show
};

/// All that is forgotten when the player leaves a guild.
struct TongMembership {
    ZqLinuxNpcRelation::GuildWarCache m_Wars;
    bool m_bInTong = false;
    std::string m_szName, m_szMasterName;
    std::string m_szTitle;  ///< the player's own
    TongFigure m_nFigure = TongFigure::Member;
    uint32_t m_dwNameId = 0;    ///< file-name id of the guild's name
    uint32_t m_dwMemberId = 0;  ///< the server's id of the membership; 0 until it has told it
    int m_nLevel = 1;
    int m_nCamp = 0;         ///< 1 justice, 2 evil, 3 balance
    int m_nMoney = 0;        ///< the treasury, or credit
    int m_nMemberCount = 0;  ///< the master included
    TongWarInfo m_WarInfo;
};

/// The player's guild: what the server has said of it, and the requests of the guild windows. The server decides; a
/// request is only refused, with false, where it plainly cannot succeed.
class KPlayerTong : public TongMembership {
public:
    static constexpr size_t kLongestLine = 63;  ///< of the guild line over a head

    void Clear() { static_cast<TongMembership&>(*this) = {}; }

    std::string GetTongName() const { return m_bInTong ? m_szName : std::string(); }
    uint32_t GetTongNameID() const { return m_dwNameId; }
    void SetTongNameID(uint32_t id);  ///< another guild has other wars
    bool IsClaimWarEnemy(uint32_t nameId) const { return m_Wars.contains(nameId); }

    // --- What the server says ----------------------------------------------------------------------------------------

    void Join(std::string_view name, TongFigure figure, int camp, std::string_view title, std::string_view master);
    void Create(int camp, std::string_view name);  ///< the player has founded it
    bool AddTong(int camp, std::string_view name, std::string_view title, std::string_view master);
    void SetSelfInfo(std::span<const uint8_t> message);  ///< the whole message with the own state
    void OpenCreateInterface() const;

    // --- The own character -------------------------------------------------------------------------------------------

    /// Gives the own character the guild's line, figure and name id. False: there is no character or no guild.
    bool ShowOnCharacter() const;
    void ClearFromCharacter() const;
    void GiveCampToCharacter(int camp) const;  ///< in a party its current camp stays the party's

    // --- Joining, leaving and ranks ----------------------------------------------------------------------------------

    bool ApplyCreateTong(int camp, std::string_view name) const;
    bool ApplyAddTong(uint32_t characterId) const;  ///< through a member in view
    void AcceptMember(int applicantId, uint32_t nameId, bool accept) const;
    bool ApplyInstate(TongFigure figure, int seat, TongFigure newFigure, int newSeat, std::string_view name) const;
    bool ApplyKick(TongFigure figure, int seat, std::string_view name) const;
    bool ApplyChangeMaster(TongFigure figure, int seat, std::string_view name) const;
    bool ApplyLeave() const;

    // --- Running the guild: these need the member id -----------------------------------------------------------------

    bool SetTongCamp(int camp) const;
    bool ApplySaveMoney(uint32_t amount) const;
    bool ApplyChangeAnnounce(std::string_view text) const;
    bool ApplyPower(uint32_t memberId, const TongRightFlags& rights) const;
    bool ApplyLinuxTongDeclareWar(uint32_t enemyNameId) const;
    /// With the figure Member, ids 0 and 1 stand for the common titles of men and women.
    bool ApplyLinuxTongChangeJobCall(uint32_t memberId, TongFigure figure, std::string_view title) const;

    // --- Questions about any guild -----------------------------------------------------------------------------------

    bool ApplyTongBillboard() const;  ///< the list of guilds
    bool ApplyLinuxTongHead(uint32_t nameId) const;
    bool ApplyLinuxTongAnnouncement(uint32_t nameId) const;
    bool ApplyLinuxTongFigureCount(uint32_t nameId) const;
    bool ApplyLinuxTongEnterMap(uint32_t nameId) const;
    bool ApplyLinuxTongMemberPage(uint32_t nameId, uint16_t page, uint8_t sort, uint8_t onlineOnly) const;
    bool ApplyLinuxTongMemberRight(uint32_t nameId, uint32_t memberId) const;

    // The guild window offers it, but no message carries it.
    bool ApplyInviteTong(uint32_t /*characterId*/) const { return false; }

private:
    void Leave();
    bool IsLeader() const;
    bool CanSign() const;

    // Nothing calls these yet.
public:
    int m_nPlayerIndex = 0;
    std::map<int, AttAckInfo> m_WarCities;  ///< by city, 1 to 7

    void Init(int playerIndex);
    bool CanGetManagerInfo(uint32_t nameId) const { return nameId != 0 && nameId == m_dwNameId; }
    bool CanGetMemberInfo(uint32_t nameId) const { return CanGetManagerInfo(nameId); }
    void SetAttAckInfo(TongWarInfo info) { m_WarInfo = std::move(info); }
    void SetAttAckCityInfo(int city, AttAckInfo info) { m_WarCities[city] = std::move(info); }
    bool ApplySndMoney(uint32_t amount) const;  ///< out of the treasury
    bool ApplyInfo(int kind) const;             ///< 0 to 6
    bool ApplyLinuxTongConfigureMap(uint32_t nameId) const;

    // No message carries these.
    bool ApplyGetMoney(uint32_t /*amount*/) const { return false; }
    void AcceptInvite(int /*inviterId*/, uint32_t /*nameId*/, bool /*accept*/) const {}
};
