#pragma once

#include <cstdint>
#include <string_view>

// The requests of the own character to the game server. Places are map pixels, ids the server's. None tells whether it
// was sent: the answer shows it. Purchases are in ShopBuy.h.

struct PLAYER_GIVEUI;

// --- Moving and fighting ---------------------------------------------------------------------------------------------

// The same pace to the same point goes out at most once in 80 ms.
void SendClientCmdWalk(int x, int y);
void SendClientCmdRun(int x, int y);

void SendClientCmdSit(bool sit);
void SendClientCmdRide();  ///< mounts or dismounts; the riding flag has changed when this returns
void SendClientCmdRevive();

/// With `x` -1, `y` is the target's id. False: the character cannot cast it now. Nothing is sent, and the player is told why.
bool SendClientCmdSkill(int skill, int x, int y, int a = 0, int b = 0);

// --- The world -------------------------------------------------------------------------------------------------------

void SendClientCmdRequestNpc(uint32_t npcId);  ///< asks for all about a character
void SendObjMouseClick(int objectId, uint32_t regionId);

// --- Items and money -------------------------------------------------------------------------------------------------

void SendClientCmdSell(uint32_t itemId, int count);  ///< waits for the item list's lock, and takes it
void SendClientCmdRepair(uint32_t itemId);

enum class MoneyDirection : uint8_t { Store = 0, Withdraw = 1 };
void SendClientCmdStoreMoney(MoneyDirection direction, int amount);

void SendClientOpenShopTextCommand(std::string_view name = {});  ///< without a name: the general store
void SendClientRequestDynamicShopPage(int page);                 ///< from 1
bool AreShopGoodsDue();                                          ///< one of these two went out within eight seconds
void SendClientOpenMarket(int fallbackKind, int kind);           ///< kinds are 0 to 11

// --- Answers to scripts ----------------------------------------------------------------------------------------------

void SendClientAskNumberLinux(int number);
void SendClientAskStringLinux(std::string_view text);  ///< cut to 240 bytes

/// Hands over the first `count` items of the give dialog; without `confirmed` tells the script that the player refuses.
void SendClientCmdGive(const PLAYER_GIVEUI& give, int count, bool confirmed);

// --- The session -----------------------------------------------------------------------------------------------------

void SendClientCmdQueryLadder(uint32_t ladderId);
void SendClientApplySyncFile(int a, uint32_t b);  ///< (1, 0) asks the server to push its settings files
void SendClientOffline();                         ///< the character plays on without the client

// Nothing calls these yet.
void SendClientCmdJump(int x, int y);
void SendClientCmdDirectSell(uint32_t itemId, int count);  ///< waits for that lock too
