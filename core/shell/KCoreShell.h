#pragma once

#include "core/npc/NpcEnums.h"
#include "core/records/PlayerRecords.h"

#include <cstdint>
#include <optional>
#include <span>
#include <string_view>

class EncodedText;
struct IClientCallback;
struct KUiShopPages;
enum class ObjKind : int;
enum ItemRoom : int;

enum class GotoMode { ByRunFlag = 0, Walk = 1, Run = 2 };

/// Which of the player's two attack skills.
enum class AttackSide { Direct = -1, Left = 0, Right = 1 };

struct SelectedNpc {
    KUiPlayerItem player;
    NPCKIND kind;
};

struct SelectedObject {
    int index;
    ObjKind kind;
};

/// The core's one door: scenes, windows and the assistant read and command the model through it. It keeps no state. Main thread
/// only. Points are touches, counted from the screen's top left corner, unless they say otherwise.
class KCoreShell {
public:
    // --- Running it --------------------------------------------------------------------------------------------------

    void SetCallDataChangedNofify(IClientCallback* listener);
    void SetRepresentAreaSize(int width, int height);

    void Breathe();                   ///< one logic frame
    uint32_t GetSubGameTime() const;  ///< logic frames so far

    // --- Queries and requests by kind. The kinds are in the headers named like them, each beside its function. -------
    // A kind's `kNumber` only names it, for tests; some kinds share one.

    template <class Kind>
    auto GetGameData(const Kind& kind) {
        return Answer(kind);
    }
    template <class Kind>
    auto OperationRequest(const Kind& kind) {
        return Perform(kind);
    }
    template <class Kind>
    auto TeamOperation(const Kind& kind) {
        return Perform(kind);
    }
    template <class Kind>
    auto TongOperation(const Kind& kind) {
        return Perform(kind);
    }

    KUiShopPages GetDataDynamicShop(int shopRow);  ///< also the treasure shop

    // --- Moving ------------------------------------------------------------------------------------------------------

    /// The tap on the ground. The character starts at once; the server hears of it once in 5 logic frames at most.
    void GotoWhere(int x, int y, GotoMode mode = GotoMode::ByRunFlag, bool findPath = false);
    void SetNpcCurPos();  ///< tells the server where the character is

    // --- Targets. Without `keep` the player's selection is cleared again. --------------------------------------------

    std::optional<SelectedNpc> FindSelectNPC(int x, int y, int relationMask, bool keep);
    std::optional<SelectedObject> FindSelectObject(int x, int y, bool keep);
    std::optional<SelectedNpc> FindSpecialNPC(std::string_view playerName);

    bool LockSomeoneAction(int npcIndex);  ///< the tap on a character; no character unlocks
    bool LockSomeoneUseSkill(int npcIndex, int skill);
    bool LockObjectAction(int objectIndex);
    void resetPeopledx();  ///< unlocks the target unless it is somebody to talk to or a stall

    // --- Fighting ----------------------------------------------------------------------------------------------------

    bool MainAttack(AttackSide side);  ///< the attack button
    bool UseSkill(int x, int y, int skill, AttackSide side);

    // --- Other players -----------------------------------------------------------------------------------------------

    bool ChatSpecialPlayer(const KUiPlayerItem& player, const EncodedText& text);  ///< a bubble; false: no longer there
    void TradeApplyStart(int npcIndex);
    bool getTradeState() const;

    // --- Items and automatic play ------------------------------------------------------------------------------------

    bool AutoChangeItem(int item);  ///< takes a worn piece off
    bool GetAutoplayid(bool withSwitch) const;

    // Nothing calls these yet.

    int GetProtocolSize(uint8_t id) const;  ///< of a server message; -1: it tells its own, 0: there is none
    void NetMsgCallbackFunc(std::span<const uint8_t> message);
    bool SendNewDataToServer(std::span<const uint8_t> message);

    template <class Kind>
    auto SceneMapOperation(const Kind& kind) {
        return Perform(kind);
    }

    KUiShopPages GetDataNpcShop(int shopRow);

    void setNpcDir(int mapX, int mapY);
    void setSand();  ///< stand still
    void setPadCanMove(int move, bool flag);

    void __ApplyAddTeam(int npcIndex);
    void ViewPlayerShopApplyStart(int npcIndex);

    bool clientPickItem();  ///< walks to the nearest loot and picks it up
    void ClearClientRoom(ItemRoom room);

    int GetSkillLiveTime(int skill) const;  ///< frames left of the skill's state on the own character
    bool AutoUseSkill();                    ///< the step that renews the player's own buffs
    void Guaji(int radius, int timeLimit);  ///< a step of farming
    void YaBiao();                          ///< a step of escorting
    void Setpos();                          ///< farming will stay around where the character is now
    void Activate_Ai(int npcIndex);

    void __opensysui(int, int) {}  ///< the system window is the game scene's affair
};

using iCoreShell = KCoreShell;

/// Runs the whole start-up, each time it is called.
iCoreShell* CoreGetShell();

extern iCoreShell* g_pCoreShell;  ///< null until the front scene has started the core
