#pragma once

#include "core/changes/ItemChanges.h"
#include "core/changes/MessageChanges.h"
#include "core/changes/NoticeChanges.h"
#include "core/changes/PlayerChanges.h"
#include "core/changes/ScriptChanges.h"
#include "core/changes/SkillChanges.h"
#include "core/changes/TongChanges.h"
#include "core/changes/ViewChanges.h"

#include <variant>

// Only listeners include this header: it knows every record that the core hands out.

namespace CoreDataChangedId {
// clang-format off
using Any = std::variant<
    // items
    HeldItem, ItemContainer,

    // shops and views of others
    NpcShopOpen, MarketOpen, SuperShopOpen, ViewPlayerState, PlayerShopView, PlayerShopData, PlayerShopClose, ItemLink,
    PlayerShopItems,

    // the player, party and trade
    PlayerDataRefresh, PlayerAttributeRefresh, ImmediateSkill, TeamChanged, TeamInfo, OpenCaptains, TradeOpen,
    TradeTargetItem, TradeOperation, TradeEnd, PointerShape,

    // skills
    SkillChanged,

    // scripts
    NpcDialog, TalkDialog, FlyNewsA, FlyNewsB, StringInput, NumberInput, TextInput, MessageWithValue, GiveOpen,
    TaskClientUpdate, TaskClientPath, TaskTrace, TaskTraceUpdate,

    // guild
    TongInfo, TongMemberList, TongRefresh, TongCreateSheet, TongListMembers, TongMemberListPaged, TongAnnounce,
    TongMemberPower, TongPlayerPower,

    // notices
    WorldEntered, CoreStopped, StoreBoxOpen, RewardChooser, RankIndex, RankData, CompoundOpen, WenGamgItemOpen,
    ProgressBar, ForgingOpen,

    // what the player reads and answers
    SystemMessage, GainMessage, Question, OwnDeath>;
// clang-format on
}  // namespace CoreDataChangedId

using CoreChange = CoreDataChangedId::Any;

/// Hears what changes in the core, on the main thread, inside the handler or operation that caused it.
struct IClientCallback {
    virtual ~IClientCallback() = default;
    virtual void CoreDataChanged(const CoreChange& change) = 0;
};
