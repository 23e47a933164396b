#pragma once

#include "base/common/Formatter.h"
#include "core/wager/OttModel.h"
#include "engine/io/Log.h"

/// The client of the wager game. It keeps the model in step with the server; the stakes change hands by an ordinary trade, which no
/// window shows.
namespace ZqOtt {

const Model& Current();
Time Now();
void Reset();

// --- The session ---

/// `arg` is the target, item, sign or amount. False: it is not allowed now, or could not be sent.
bool Send(uint32_t action, uint32_t arg = 0);
bool Receive(std::span<const uint8_t> message);  ///< true: the model took it
void Tick(bool inGame);                          ///< in each frame: time-outs, polls and resyncs

// --- Inviting a character of the pool ---

bool CanInvite(int npcIndex);
bool InviteNpc(int npcIndex);

// --- The trade that moves the stakes ---

bool OwnsNativeTrade(uint32_t partnerId);  ///< asked when a trade begins; if so, it is the wager's until it ends
bool HasNativeOwnership();
void NativeTradeEnded();

// --- For the window ---

bool Visible();  ///< while the game runs, and until its result is dismissed
void DismissResult();
void SetPresentationValid(bool showsAllStakes);  ///< nobody locks a table that was not shown whole
std::string StatusText();                        ///< TCVN3

/// Whether the window could be drawn. Without its skins a wager can only be declined or left.
struct SkinPort {
    virtual ~SkinPort() = default;
    virtual bool Ready() { return false; }
    virtual std::string Error() const { return {}; }
};
extern SkinPort* g_pSkins;  ///< never null

template <class... Args>
void Trace(std::string_view format, const Args&... args) {
    engine::log(engine::LogLevel::Info, "ZQOTT", FormatText(format, args...));
}

}  // namespace ZqOtt
