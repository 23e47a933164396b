#pragma once

#include "core/npc/KNpc.h"
#include "core/world/KNpcSet.h"

#include <cstdint>
#include <string_view>

// What the handlers of several subjects do with characters.

/// The character that a message names; null when the client does not know it.
inline KNpc* NpcOf(uint32_t serverId) { return FindNpc(NpcSet.SearchID(serverId)); }

inline bool IsOwnId(uint32_t serverId) { return OwnNpc() && OwnNpc()->m_dwServerId == serverId; }

/// Empty while there is no own character.
inline std::string_view OwnName() {
    const KNpc* const own = OwnNpc();
    return own ? own->m_szName : std::string_view();
}

/// What a message says stands over a head: one of the menu states, or news of a stall.
enum class HeadCode : uint8_t { None = 0, StallOpened = 5, StallClosed = 6 };

inline MenuState MenuStateOf(HeadCode code) {
    return code < HeadCode::StallOpened ? static_cast<MenuState>(code) : MenuState::Normal;
}

/// True: the keeper has sat down for it just now.
bool OpenStall(KNpc& keeper);
void CloseStall(KNpc& keeper);

/// Tells the character's picture whether it rides, and what.
void ShowRiding(const KNpc& npc);

/// Stands a player or companion up who is dying or lies dead.
void ReviveDeadPlayerCharacter(int index);

/// The place of a point at which the own character is to stand: the window moves there if need be.
Place LoadPlace(MapPoint point);
