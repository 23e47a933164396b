#pragma once

#include "base/common/KLinkArray.h"
#include "core/Pools.h"
#include "core/records/PlayerRecords.h"
#include "core/world/NpcRelation.h"
#include "core/world/Place.h"

#include <array>
#include <bitset>
#include <cstdint>
#include <memory>
#include <span>
#include <string>
#include <string_view>
#include <unordered_map>
#include <vector>

struct KClientNpcID;
struct KNpcTemplate;

/// What all player characters start from. Pairs are male, female.
struct PlayerBaseValues {
    std::array<int, 2> standFrames{25, 45}, walkFrames{12, 12}, runFrames{14, 14};
    int walkSpeed = 5, runSpeed = 10;
    int attackFrames = 18, castFrames = 18, hurtFrames = 12;
};

/// The template of a character as messages give it: the row in the high 16 bits, signed, and the level in the low ones.
constexpr int TemplateWord(int row, int level) {
    return static_cast<int>(static_cast<uint32_t>(row) << 16 | (level & 0xFFFF));
}
constexpr int TemplateRowOf(int word) { return word >> 16; }
constexpr int TemplateLevelOf(int word) { return word & 0xFFFF; }

/// Nothing calls this yet: a character as a map lists it.
struct MapNpc {
    int templateId = 0, level = 1;
    MapPoint point;
    std::string name;
    NPCKIND kind = NPCKIND::Fighter;  ///< with a kind or a camp that does not exist, the template's stays
    NpcCamp camp = NpcCamp::Novice;
    int goldType = 0;
    std::string script;
};

/// The register of the characters that the client knows: which records of the pool `Npc` are in use, how they are found, and
/// how they stand to each other. Walks and searches meet the newest character first; 0 is nobody.
class KNpcSet {
public:
    KNpcSet();
    ~KNpcSet();

    void Init();

    // --- Adding and removing -----------------------------------------------------------------------------------------

    /// A character placed at a point, its picture bound; a monster takes a `goldType` above 0. 0: outside the window, no such
    /// template, or the pool is full. Its server id is the caller's to give, by SetServerId.
    int AddServerNpcA(int templateWord, MapPoint point, int goldType = -1);
    int AddServerNpcB(int templateWord, const Place& place);  ///< the same without picture and golden type
    /// The one way to change a character's server id: SearchID depends on it.
    void SetServerId(int index, uint32_t serverId);
    void Remove(int index);  ///< frees the record; it leaves its region and its cell if it has not yet
    void RemoveAll();
    /// The player goes on at another server, where each id means somebody else. The others go; the own character, which windows
    /// show, stays without an id until the server names its successor.
    void LeaveServer();
    int FindFreeNpcSet() const { return m_free.GetFirst(); }

    // --- Finding -----------------------------------------------------------------------------------------------------

    /// for (int i = NpcSet.GetNextIdx(0); i; i = NpcSet.GetNextIdx(i)) ...
    int GetNextIdx(int index) const;
    bool InUse(int index) const { return m_used.Contains(index); }
    int GetCount() const { return m_used.GetCount(); }

    int SearchID(uint32_t serverId) const;  ///< nobody has id 0
    int SearchName(std::string_view name, NPCKIND kind) const;

    /// The character under a touch, which counts from the screen's corner: the one nearest to it sideways, below
    /// `maxDistance`, whose relation to the own character is in the mask.
    int SearchNpcAt(int screenX, int screenY, int relationMask, int maxDistance) const;

    static KUiPlayerItem PlayerItemOf(int index);
    std::vector<KUiPlayerItem> GetAroundPlayer() const;  ///< the other players that are placed
    std::vector<KUiPlayerItem> GetAroundPlayerForTeamInvite() const;

    // --- Between two -------------------------------------------------------------------------------------------------

    NpcRelation::Bits GetRelation(int a, int b) const;  ///< of b as a sees it
    int GetDistance(int a, int b) const;                ///< map pixels; -1 for an index that names no record
    int GetMapDisX(int a, int b) const;                 ///< cells; the largest int when either is not placed
    int GetMapDisY(int a, int b) const;

    // --- The logic frame ---------------------------------------------------------------------------------------------

    // The skip flags: a region steps a character only when TakeTurn says that it has not had its turn in this frame.
    void ClearActivateFlagOfAllNpc() { m_hadTurn.reset(); }
    bool TakeTurn(int index);

    void InsertNpcToRegion(int slot);  ///< a region was loaded: characters of the client's own that it held come back
    void CheckBalance();               ///< frees whom the server has long been silent about, and old requests

    // --- Characters whose description was asked of the server --------------------------------------------------------

    bool IsNpcRequestExist(uint32_t serverId) const;
    void InsertNpcRequest(uint32_t serverId);  ///< nothing when it is there, or 199 are
    void RemoveNpcRequest(uint32_t serverId);

    // --- Tables and switches -----------------------------------------------------------------------------------------

    /// Null: out of range, or there is no level script. It lives until Release.
    const KNpcTemplate* GetTemplate(int templateId, int level);
    const PlayerBaseValues& GetPlayerBaseValues() const { return m_playerBase; }

    /// Whether a row of the table of restrictions holds these one to three numbers in a column.
    static bool CheckForBit(std::span<const int> values, std::string_view column);
    static bool CheckThisNpc(int value, std::string_view column) { return CheckForBit({&value, 1}, column); }

    bool CheckShowName() const { return m_showName; }
    bool CheckShowLife() const { return m_showLife; }

private:
    struct Request {
        uint32_t serverId, frame;
    };

    template <class Test>
    int Search(Test&& wanted) const {
        for (int index = m_used.GetFirst(); index; index = m_used.GetNext(index))
            if (wanted(index)) return index;
        return 0;
    }
    void LoadPlayerBaseValue();
    void FindNewestWith(uint32_t serverId);

    KLinkArray m_free, m_used;
    std::unordered_map<uint32_t, int> m_byServerId;  ///< the newest character of each id
    std::bitset<kMaxNpc> m_hadTurn;
    std::vector<Request> m_requests;
    std::unordered_map<int, std::unique_ptr<KNpcTemplate>> m_templates;
    PlayerBaseValues m_playerBase;
    bool m_showChat = true, m_showName = false, m_showLife = false, m_showMana = false;

    // Nothing calls these yet.
public:
    void Release();  ///< forgets the templates

    // Characters that the client makes without the server.
    int AddClientNpc(int templateWord, int regionX, int regionY, MapPoint point, int number);  ///< outlasts its region
    int AddMapNpc(const MapNpc& record);
    int Addyabiao(int templateWord, MapPoint point, int owner);  ///< an escort cart, under its owner's id
    int AddTongBan(int templateWord, MapPoint point, int owner) { return Addyabiao(templateWord, point, owner); }
    void SetID(int index) { SetServerId(index, m_nextId++); }
    int DelNpcInNpcSet(int templateRow);  ///< removes all of that template, and says how many

    int SearchName(std::string_view name) const;
    int SearchNameID(uint32_t nameId) const;  ///< a player, by g_FileName2Id of the name
    int SearchGSName(std::string_view ownerName) const;
    int SearchClientID(const KClientNpcID& id) const;
    int SearchNpcSettingID(std::string_view name) const;                          ///< its template row
    int SearchNameInMap(std::string_view name, int mapId, bool firstOnly) const;  ///< how many, or the first
    int SearchGSNameInMap(std::string_view ownerName, int mapId) const;           ///< how many monsters
    int SearchByTongName(std::string_view) const { return 0; }                    ///< characters carry no guild's name
    bool IsNpcExist(int index, uint32_t serverId) const;
    bool GetNPCBaiTan(int index) const;                  ///< it keeps a stall
    void GetAroundOpenCaptain(bool withCampOnly) const;  ///< raises a change with those whose party is open
    int64_t GetDistanceSquare(int a, int b) const;

    void SetShowChatFlag(bool show) { m_showChat = show; }
    void SetShowNameFlag(bool show) { m_showName = show; }
    void SetShowLifeFlag(bool show) { m_showLife = show; }
    void SetShowManaFlag(bool show) { m_showMana = show; }
    bool CheckShowChat() const { return m_showChat; }
    bool CheckShowMana() const { return m_showMana; }

private:
    template <class Test>
    int Count(Test&& wanted) const {
        int count = 0;
        for (int index = m_used.GetFirst(); index; index = m_used.GetNext(index)) count += wanted(index);
        return count;
    }

    uint32_t m_nextId = 1;
};
extern KNpcSet NpcSet;
