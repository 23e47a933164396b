#pragma once

#include "sample/server/Message.h"

namespace practice {

/// What the game server is asked, in its own numbering and layouts.
namespace GameRequest {

// Coming and going.
inline constexpr MessageKind Login{66, 17}, SyncEndReply{67, 9}, PingReply{112, 9}, Offline{140, 65}, Logout{155, 1};
inline constexpr MessageKind RequestNpc{73, 5}, RequestObject{74, 5}, ApplySyncFile{167, 9};

// The own character.
inline constexpr MessageKind Walk{75, 13}, Run{76, 13}, Skill{77, 17}, Jump{78, 13}, Sit{113, 2}, Revive{116, 13},
    Ride{123, 16};
inline constexpr MessageKind AddBaseAttribute{87, 14}, AddSkillPoint{88, 17}, SetAuraSkill{111, 5}, SetPortrait{126, 9};

// Items and money.
inline constexpr MessageKind UseItem{89, 16}, PickUp{90, 12}, MoveItem{91, 7}, Sell{92, 13}, Buy{93, 12},
    ThrowAwayItem{94, 1};
inline constexpr MessageKind Repair{122, 9}, BreakItem{133, 10}, MoveMoney{115, 14}, UnlockStore{132, 14},
    Foundry{146, 204};

// Things and people of the world, and their scripts.
inline constexpr MessageKind DialogNpc{110, 9}, ObjectClick{114, 9}, SelectAnswer{95, 17}, AskReply{130}, Give{137};
inline constexpr MessageKind TextCommand{163}, ScriptCommand{171}, OpenMarket{172, 5}, QueryLadder{121};

// Other players.
inline constexpr MessageKind Team{83}, SetPk{84, 2}, SetNormalPkState{118, 2}, EnmityPk{119, 5}, ViewEquip{120, 5};
inline constexpr MessageKind TradeOpen{105}, TradeClose{106, 1}, TradeApplyStart{107, 9}, TradeMoveMoney{108, 5},
    TradeDecision{109, 2}, TradeInviteReply{117, 10};
inline constexpr MessageKind Extension{124}, TongExtension{165}, ChannelControl{250}, Chat{251}, Friend{252}, Tong{253};

}  // namespace GameRequest

/// What it says.
namespace GameAnswer {

// Coming and going.
inline constexpr MessageKind SwitchServer{53, 25}, SyncEnd{67, 1}, SyncWorld{73, 34}, Ping{130, 5}, ReplyPing{153, 5};
inline constexpr MessageKind ChangeWeather{143, 2}, Notice{134}, ScreenError{121};

// The own character.
inline constexpr MessageKind SyncCurPlayer{68, 68}, SyncAllSkill{69}, SyncCurNormalData{70, 14}, PlayerExp{92, 5},
    PlayerExpLong{198, 9}, LevelUp{128, 130}, GetCurAttribute{93, 14}, GetSkillLevel{94, 15}, GetLeadExp{127, 5};
inline constexpr MessageKind CurrentAttributes{187}, Resistances{204, 102}, TaskValue{167, 9}, TaskValues{181, 641};
inline constexpr MessageKind SetFactionData{123, 8}, LeaveFaction{124, 1}, PlayerRevive{137, 6};

// Characters around it.
inline constexpr MessageKind SyncPlayer{74}, SyncPlayerMin{75, 24}, SyncNpc{76}, SyncNpcMin{77, 18},
    SyncNpcMinPlayer{78, 13}, RemoveNpc{79, 5}, RequestNpcFail{138, 5}, SetNpcPosition{197, 17};
inline constexpr MessageKind Walk{80, 13}, Run{81, 13}, Jump{84, 13}, Action{86, 22}, Death{87, 5}, Skill{90, 25};
inline constexpr MessageKind ChangeCurrentCamp{88, 6}, ChangeCamp{89, 6}, Camp{209, 9}, NpcState{122, 11},
    Looks{173, 22}, SleepState{148, 6}, StateEffects{135}, NpcMenuState{118}, Title{165, 6};

/// Counts at offset 5 the bytes of its text, which follows and has a zero behind it.
inline constexpr MessageKind Speech{91};

// Items, money and shops.
inline constexpr MessageKind SyncItem{95, 80}, RemoveItem{96, 5}, MoveItem{98, 7}, AutoMoveItem{141, 7},
    ItemMoved{142, 1}, Durability{155, 13}, StackCount{168, 9}, BindState{202, 9}, SyncMoney{97, 13}, Purse{206, 6};
inline constexpr MessageKind OpenSaleBox{132, 13}, SaleTabs{208, 577}, OpenStoreBox{136, 3}, StoreBoxState{166, 5},
    FoundryResult{160, 7};

// Things on the ground.
inline constexpr MessageKind SyncObject{100}, ObjectState{101, 6}, ObjectDirection{102, 6}, RemoveObject{103, 6};

// Scripts.
inline constexpr MessageKind ScriptAction{99}, ScriptDialog{163}, ScriptCommand{207}, FilePiece{200};

// Other players.
inline constexpr MessageKind Team{105}, TradeChangeState{117, 6}, TradeMoney{119, 5}, TradeDecision{120, 2},
    TradeLocks{129, 5}, TradeApplyStart{139, 9}, ViewEquip{149, 1146};
inline constexpr MessageKind PkNormalFlag{144, 2}, PkEnmityState{145}, PkExerciseState{146}, PkValue{147, 5};
inline constexpr MessageKind LadderResult{150, 466}, LadderList{151}, BattleRanking{176};
inline constexpr MessageKind Extension{157}, ChannelControl{250}, Chat{251}, Friend{252}, Tong{253};

}  // namespace GameAnswer

}  // namespace practice
