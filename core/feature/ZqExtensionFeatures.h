#pragma once

#include <chrono>
#include <cstdint>
#include <optional>
#include <span>
#include <string>
#include <string_view>

/// The server's newer extras: titles and looks of player characters, the own switch for mask and mantle, the combo counter,
/// short notices, and the ranking list from the server's web site. State and rules only; FeatureOverlay shows them.
namespace ZqExtensionFeatures {

// --- What the server says. The first two take whole messages and answer false for what is none of theirs ----------------

bool ReceiveNpcRank(std::span<const uint8_t> message);
bool ReceiveNpcFeature(std::span<const uint8_t> message);
void ReceiveTaskMessage(std::span<const uint8_t> text);  ///< a notice, or "[LT]" and the combo count

// --- Each frame of whoever shows them ------------------------------------------------------------------------------------

/// `view` is only compared. All starts anew with another view, server or own character; only the very first view keeps
/// what came before it. False: there is no own character yet, and nothing was done.
bool Update(const void* view, std::chrono::duration<float> dt);
void Reset(const void* view);  ///< the view goes away
uint32_t Generation();         ///< rises whenever all starts anew

int ComboCount();                         ///< 0: none is shown
std::optional<std::string> TakeNotice();  ///< the oldest that waits, as the server sent it

// --- Characters ----------------------------------------------------------------------------------------------------------

std::string FactionName(int npc);  ///< TCVN3; empty for what is no player character

/// The worn pieces whose look the player may hide.
enum class Visual { Mask, Mantle };

bool HasVisualEquipment(Visual);
bool VisualHidden(Visual);
bool VisualPending(Visual);  ///< a request has left in the last two seconds and has no answer yet
bool RequestVisualHidden(Visual, bool hide);

// --- The ranking list ----------------------------------------------------------------------------------------------------

int PlayerRank(int npc);                                                  ///< 1 is the first; 0: none
std::optional<int> PlayerLevelForRank(int level, std::string_view name);  ///< a level above 0 as it is, else the list's
uint32_t RankDataRevision();                                              ///< rises when the list has changed

}  // namespace ZqExtensionFeatures
