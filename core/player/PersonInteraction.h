#pragma once

#include <string_view>

// The walk up to another character, and what is done on arrival. One runs at a time.

inline constexpr int kLongestWalkFrames = 270;  ///< after 15 s a walk to a person or to loot is given up

enum class ZqPersonAction { Approach, TalkToNpc, ViewStall, Trade };

bool ZqBeginPersonInteraction(int target, ZqPersonAction action);  ///< false: not with that character, or not now
void ZqTickPersonInteraction();                                    ///< one logic frame
void ZqCancelPersonInteraction();                                  ///< stops the character when it has set out
bool ZqPersonInteractionPending();

/// Ends all that the own character was about to do: cast, pickup, walk-up, targets, the queued command, the selection. Nothing
/// happens for another character. The reason is for the reader of the call.
void ZqClearLocalInteraction(int character, std::string_view reason = {});
