/*
 * Asks the server for changes to the player's fighting state and writes down the changes it is
 * given, telling the player in system messages. The Apply methods send requests and leave the
 * state alone; the Set methods write it. A duel runs through SetEnmityPKState, from countdown to
 * open to none, and Active only lowers the counter in between. SetExercisePKState closes a duel
 * first, so the two kinds of fight do not overlap when a practice fight begins.
 */
#include "core/player/KPlayerPK.h"

#include "base/common/Formatter.h"
#include "base/text/CoreStrings.h"
#include "base/text/PlayerName.h"
#include "core/npc/KNpc.h"
#include "core/send/ClientMessage.h"
#include "core/shell/SystemMessage.h"
#include "core/world/KNpcSet.h"

#include <algorithm>

static constexpr size_t kLongestName = 63;

static void Tell(std::string_view key) { ShowSystemMessage(strCoreInfo[key]); }

void KPlayerPK::Init() {
    // Set aside because the assignment below puts every member back to its default, the PK value
    // included.
    const PKState normal = m_NormalState;
    *this = {};
    m_NormalState = normal;
}

void KPlayerPK::Active() {
    // The counter stops at zero and the state stays CountingDown until SetEnmityPKState changes
    // it.
    if (m_EnmityState == EnmityState::CountingDown && m_nEnmityCountDown > 0) m_nEnmityCountDown--;
}

void KPlayerPK::ApplySetNormalPKState(PKState state) const {
    ClientMessage(ClientMessageId::SetNormalPkState).u8(static_cast<int>(state)).Send();
}

void KPlayerPK::SetNormalPKState(PKState state, bool show) {
    if (state == m_NormalState) return;
    m_NormalState = state;
    if (!show) return;
    switch (state) {
        case PKState::Murder: return Tell("MSG_PK_NORMAL_FLAG_2");
        case PKState::Fight: return Tell("MSG_PK_NORMAL_FLAG_1");
        default: return Tell("MSG_PK_NORMAL_FLAG_0");
    }
}

void KPlayerPK::ApplyEnmityPK(uint32_t targetId) const {
    const KNpc* const own = OwnNpc();
    if (!own) return;
    // A countdown blocks a new request just as an open duel does. These two refusals are
    // explained, while a target that is not found or is no player is dropped silently.
    if (m_EnmityState != EnmityState::None) return Tell("MSG_PK_ERROR_4");
    if (!own->m_cFightMode) return Tell("MSG_PK_ERROR_1");

    const KNpc* const target = FindNpc(NpcSet.SearchID(targetId));
    if (target && target->IsPlayerKind()) ClientMessage(ClientMessageId::EnmityPk).u32(targetId).zeros(8).Send();
}

void KPlayerPK::SetEnmityPKState(EnmityState state, uint32_t targetId, std::string_view name) {
    constexpr int kCountDownFrames = 200;
    name = name.substr(0, kLongestName);
    m_nEnmityCountDown = 0;

    if (state == EnmityState::None) {
        // Announced only if there was a duel to close. SetExercisePKState comes through here each
        // time and would otherwise report an ending that never happened.
        if (m_EnmityState != EnmityState::None) Tell("MSG_PK_ENMITY_CLOSE");
        m_EnmityState = state;
        m_dwEnmityTarget = 0;
        m_EnmityName.clear();
    } else if (state == EnmityState::CountingDown) {
        m_EnmityState = state;
        m_dwEnmityTarget = targetId;
        m_EnmityName = name;
        m_nEnmityCountDown = kCountDownFrames;
        ShowSystemMessage(FormatText(strCoreInfo["MSG_PK_ENMITY_SUCCESS_1"], PlayerNameInText(name)));
        Tell("MSG_PK_ENMITY_SUCCESS_2");
    } else {  // the server need not name the opponent a second time
        m_EnmityState = EnmityState::Open;
        // Read as a signed number, so zero and ids from 0x80000000 upwards leave the earlier
        // target in place.
        if (static_cast<int>(targetId) > 0) m_dwEnmityTarget = targetId;
        if (!name.empty()) m_EnmityName = name;
        Tell("MSG_PK_ENMITY_OPEN");
    }
}

void KPlayerPK::SetExercisePKState(bool on, uint32_t targetId, std::string_view name) {
    SetEnmityPKState(EnmityState::None);
    m_bExercise = on;
    m_dwExerciseTarget = on ? targetId : 0;
    // When the fight ends the length is 0, which empties the name.
    m_ExerciseName = name.substr(0, on ? kLongestName : 0);
}

void KPlayerPK::SetPKValue(int value) {
    constexpr int kMostPKValue = 10;
    if (value == m_nPKValue) return;
    // The value is kept within 0 to 10: 12 is stored and shown as 10, and -3 as 0.
    m_nPKValue = std::clamp(value, 0, kMostPKValue);
    ShowSystemMessage(FormatText("%s: %d", strCoreInfo["MSG_PK_VALUE"], m_nPKValue));
}
