#pragma once

#include "core/Pools.h"
#include "core/item/KItemList.h"
#include "core/player/AutoPlayState.h"
#include "core/player/KPlayerFaction.h"
#include "core/player/KPlayerPK.h"
#include "core/player/KPlayerTask.h"
#include "core/player/KPlayerTeam.h"
#include "core/player/KPlayerTong.h"
#include "core/player/KTrade.h"
#include "core/player/PlayerStanding.h"
#include "core/player/PlayerState.h"
#include "core/player/ScriptDialog.h"
#include "core/world/Place.h"
#include "net/BuySellInfo.h"
#include "net/PacketReader.h"

#include <array>
#include <cstdint>
#include <optional>
#include <string>
#include <string_view>

class KNpc;
struct lua_State;

/// The two attack buttons.
enum class AttackButton { Left, Right };

/// What the player says to a trade whose offers are locked.
enum class TradeAnswer { Cancel, Confirm, Withdraw };

/// What the character sheet shows of a skill.
struct SkillDamage {
    int min = 0, max = 0;
    int attackRating = INT32_MAX;  ///< so it stays without a usable skill

    bool operator==(const SkillDamage&) const = default;
};

/// All that the client keeps of who plays here, beside the character itself. The plain fields are in PlayerState.h; each
/// group of operations has the file that its headline names. Characters, objects and items are pool indexes, an `id` is
/// the server's. The `s2c` operations take a whole message and answer false when it is too short.
class KPlayer : public PlayerIdentity,
                public PlayerControls,
                public PlayerProgress,
                public PlayerLedger,
                public PlayerTables {
public:
    static constexpr int kItemShortcuts = 9;

    KItemList m_ItemList;
    std::array<uint32_t, kItemShortcuts> m_ItemShortcuts{};  ///< ids of item names; 0: empty
    BuySellInfo m_BuyInfo;                                   ///< the shop that is open
    KPlayerMenuState m_MenuState;
    KTrade m_Trade;
    KPlayerTeam m_Team;
    KPlayerTong m_Tong;
    KPlayerFaction m_Faction;
    KPlayerTask m_Task;
    KPlayerPK m_PK;
    KPlayerRepute m_Repute;
    KPlayerFuYuan m_FuYuan;
    KPlayerReBorn m_ReBorn;
    ScriptDialog m_Dialog;
    AutoPlayState m_AutoPlay;
    bool m_bBagFull = false;  ///< automatic play has given up picking things up

    // --- KPlayer.cpp ---

    /// As before the server described the player. Items, party, guild, faction, tasks and PK stay.
    void Release();
    void Active();  ///< one logic frame

    void SetPlayerIndex(int index) { m_nPlayerIndex = index < 0 ? 0 : index; }
    int GetPlayerIndex() const { return m_nPlayerIndex; }
    bool HasCharacter() const { return IsNpcIndex(m_nNpcIndex); }
    KNpc* Character() const;  ///< null: none yet
    bool CheckTrading() const { return m_MenuState.m_State == MenuState::Trading; }
    std::string GetFactionName() const { return m_Faction.GetCurFactionName(); }
    void setFindPathState(bool on) { m_bFindPath = on; }
    void SetExtPoint(uint32_t points) { m_dwExtPoint = points; }
    uint32_t GetExtPoint() const { return m_dwExtPoint; }

    // --- KPlayerSync.cpp ---

    bool SyncCurPlayer(PacketReader message);  ///< binds the player to the character; once after entering a map
    bool s2cLevelUp(PacketReader message);
    bool s2cGetCurAttribute(PacketReader message);
    bool s2cSyncMoney(PacketReader message);
    void s2cSetExp(int exp);
    void SetLeadExp(int exp, int levelSoFar = 0);  ///< with the level and the threshold that follow from it

    // --- KPlayerAttribute.cpp ---

    /// Works out the character's current figures anew: from its base, its states, its meridians and its equipment.
    void UpdataCurData();
    void ReCalcState();
    void ReCalcEquip();
    void SetNpcPhysicsDamage();
    void SetNpcDamageAttrib() { SetNpcPhysicsDamage(); }

    // Bonuses of equipment and states.
    void ChangeCurStrength(int change);
    void ChangeCurDexterity(int change);
    void ChangeCurVitality(int change);
    void ChangeCurEngergy(int change);

    // Base figures of the character that follow from attributes, level and series.
    void SetFirstDamage();
    void SetBaseAttackRating();
    void SetBaseDefence();
    void SetBaseResistData();
    void SetBaseSpeedAndRadius();

    // --- AttackSkills.cpp, SkillDamagePreview.cpp ---

    /// False, and the player is told why: not learned, or the level is too low. `save` keeps the choice for this character.
    bool SetLeftSkill(int skill, bool save = false);
    bool SetRightSkill(int skill);  ///< an aura is switched on by it
    int ButtonSkill(AttackButton button) const { return button == AttackButton::Left ? m_nLeftSkill : m_nRightSkill; }
    void SetDefaultImmedSkill();  ///< both buttons get the weapon's attack
    void UpdateWeaponSkill();     ///< after a change of weapon
    SkillDamage GetEchoDamageEx(AttackButton button) const;

    // --- KPlayerSelect.cpp ---

    void FindSelectNpc(int x, int y, int relations);  ///< at a point of the view; a mask of NpcRelation
    void FindSelectObject(int x, int y);
    void ClearSelection() { m_nSelectedNpc = m_nSelectedObject = 0; }

    // --- KPlayerPickup.cpp: what is done to a ground object within reach ---

    void CheckObject(int object);  ///< whatever its kind asks for
    void PickUpItem(int object, int character);
    void PickUpMoney(int object, int character);
    void PickUpObj(int object);
    void ObjMouseClick(int object) const;

    // --- KPlayerRequest.cpp ---

    void DialogNpc(int target, bool wanted = true) const;
    void OpenBaiTan(uint32_t id) const;  ///< looks at a stall
    void ApplyAddBaseAttribute(PlayerAttribute attribute, int points) const;
    bool ApplyAddSkillLevel(int skill, int points) const;

    void ChatAddFriendNew(std::string_view name) const;
    void ChatRepFriendNew(std::string_view name, bool accept) const;
    void ChatEraseFriendNew(std::string_view name) const;
    void ChatAddBlackList(std::string_view /*name*/) {}  ///< the server offers no such list

    // --- KPlayerParty.cpp ---

    void ApplySelfTeamInfo() const;
    void ApplyTeamInfo(uint32_t id) const;
    bool ApplyCreateTeam() { return m_Team.ApplyCreate(); }
    bool s2cApplyAddTeam(PacketReader message);
    void AcceptTeamMember(uint32_t id);
    void LeaveTeam() const;
    void TeamKickMember(uint32_t id) const;
    void ApplyTeamChangeCaptain(uint32_t id) const;

    // --- KPlayerTrade.cpp ---

    void TradeApplyOpen(std::string_view text);  ///< calls out for a trade
    void TradeApplyClose() const;
    void TradeApplyStart(int target) const;
    int TradeFunds() const;  ///< the carried money, with what of it is offered already
    bool TradeMoveMoney(int amount) const;
    void TradeApplyLock(bool lock) const;
    void TradeDecision(TradeAnswer answer) const;
    /// From the start of a trade to its decision, which may come after the menu state has left `Trading`.
    bool HasOpenTrade() const { return CheckTrading() || m_Trade.m_bStarted; }

    bool s2cTradeApplyStart(PacketReader message);
    bool s2cTradeChangeState(PacketReader message);
    bool s2cTradeMoneySync(PacketReader message);
    bool s2cTradeDecision(PacketReader message);

    // --- ItemShortcuts.cpp ---

    static bool CanBindItemRef(int item);
    void ApplyCreateItemRef(int item, int slot);
    void LoadItemShortcutProfile(std::string_view path, std::string_view nameUtf8);
    void ClearItemShortcutProfile();

    // --- KPlayerItemAction.cpp ---

    bool ApplyUseItem(int item, const ItemPos& place);
    bool ThrowAwayItem();  ///< the one in the hand
    bool AutoAwayItem(uint32_t itemId);
    /// To `*to` when that lies in the room, else to a free place, which `*to` then names.
    bool MoveItemBetweenContainers(int item, ItemPos from, ItemRoom room, ItemPos* to);
    bool ApplyAutoMoveItem(int item, const ItemPos& from, ItemRoom room) {
        return MoveItemBetweenContainers(item, from, room, nullptr);
    }
    bool ApplyLockItem(int /*item*/, int /*lock*/) { return true; }

    // --- ScriptAction.cpp ---

    void DoScriptAction(const PLAYER_SCRIPTACTION_SYNC& action);  ///< of a client script
    void OnScriptAction(const PLAYER_SCRIPTACTION_SYNC& action);
    void OnSelectFromUI(const PLAYER_SELECTUI_COMMAND& command, UIInfo info);

    // --- KPlayerScript.cpp. With `mark` the character remembers which script runs for it ---

    bool ExecuteScriptC(std::string_view path, std::string_view function, std::string_view text = {},
                        std::string_view data = {}, const std::array<int, 5>& numbers = {}, bool mark = true);
    bool ExecuteScriptD(uint32_t scriptId, std::string_view function, std::string_view text = {},
                        std::string_view data = {}, const std::array<int, 5>& numbers = {}, bool mark = true);
    int ClientExeItemScript(std::string_view path, std::string_view function, int first, int second,
                            std::string_view text);  ///< gives the function's result

private:
    void RefreshAfterLevelUp();  // of a character that exists

    int m_nPlayerIndex = 0;

    // Nothing calls these yet.
public:
    // --- Uncalled.cpp ---

    SkillDamage GetEchoDamage(AttackButton button) const;  ///< without the attack rating
    void DrawSelectInfo() const;
    void AutoChangeItem(int item, const ItemPos& from, const ItemPos& to);
    void MoveSkill(const ItemPos& from, const ItemPos& to);
    static bool CheckThisItem(int value, std::string_view column);
    void SendChat(int channel, std::string_view text);  ///< channel 0: a bubble over the own head
    void ApplySetPK(int mode) const;
    void ApplyFactionData() const;
    bool ApplyTeamOpenClose(bool open) const;
    void ApplyAddTeam(int character);  ///< asks to join its party
    void ApplyTeamDismiss() const;

    bool ConformIdx(int index) const { return index && index != m_nNpcIndex; }  ///< somebody else
    void SetExtGameTime(uint32_t time) { m_dwExtGameTime = time; }
    void ApplyRoomInfo(int full) { m_bBagFull = full < 0 ? m_bBagFull : full != 0; }
    void TeamInviteAdd(uint32_t id) { m_Team.InviteAdd(id); }
    void TeamDropApplyOne(uint32_t id) { m_Team.DeleteOneFromApplyList(id); }

    // These have nothing to do.
    void s2cSyncXu(PacketReader) {}
    void s2cSyncRefItem(PacketReader) {}
    void ProcessInputMsg() {}
    bool DoScript(std::string_view /*text*/) { return true; }

    // The server offers none of these.
    void ChatFriendOnLine(uint32_t /*id*/) {}
    void ChatAddFriend(int /*character*/) {}
    void ChatRefuseFriend(int /*character*/) {}
    void SetChatCurChannel(int /*channel*/) {}
    bool NetCommandPlayerTalk(PacketReader) { return false; }

    // --- KPlayerGrowth.cpp: growing without a server ---

    bool NewPlayerGetBaseAttribute(int series);
    void CalcCurLucky() { m_CurAttributes.luck = m_BaseAttributes.luck; }
    void AddBaseLucky(int change);
    void SetNpcAttackRating() { SetBaseAttackRating(); }
    void SetNpcDefence() { SetBaseDefence(); }
    void DirectAddExp(int exp);
    void AddLeadExp(int exp);
    void LevelUp();
    void LevelAddBaseLifeMax();
    void LevelAddBaseStaminaMax();
    void LevelAddBaseManaMax();
    void ChangePlayerCamp(int camp);

    // --- KPlayerPointer.cpp: steering with a mouse. Points are of the view; button 0 is the left one ---

    void OnButtonDown(int x, int y, int button);
    void OnButtonMove(int x, int y, int button);
    void OnButtonUp(int button);
    void OnMouseMove(int x, int y);
    void ProcessMouse(int x, int y, int button);
    void Walk(int x, int y);
    void TurnLeft();
    void TurnRight();
    void TurnBack();

    // --- AttackSkills.cpp, ItemShortcuts.cpp, ScriptAction.cpp ---

    std::optional<int> SavedLeftSkill() const;  ///< 0: none was saved; nothing: the character has no such file
    void SetShiquSkill(int skill) const;
    void ReSkillEnhance();
    void ApplyRemoveItemRef(int slot);
    void ProcessPlayerSelectFromUI(PacketReader message);

    // --- KPlayerScript.cpp ---

    bool ExecuteScriptA(std::string_view path, std::string_view function, int number, std::string_view text, bool mark);
    bool ExecuteScriptB(uint32_t scriptId, std::string_view function, int number, std::string_view text, bool mark);
    // These give the function's result.
    int ExeItemScript(uint32_t scriptId, std::string_view function, std::string_view text, std::string_view text2,
                      const std::array<int, 9>& numbers);
    int ExeItemScriptA(std::string_view path, std::string_view function, std::string_view text, std::string_view text2,
                       const std::array<int, 9>& numbers);
    int ExeNoBackScript(std::string_view path, std::string_view function, const std::array<int, 4>& numbers);
    static void myPrintLuaStackA(lua_State* state);
};

/// Record 0 stands for nobody and is never active.
extern std::array<KPlayer, kMaxPlayer> Player;

inline KPlayer& ClientPlayer() { return Player[ClientPlayerIndex]; }
