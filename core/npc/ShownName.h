#pragma once

#include "base/text/PlayerName.h"
#include "core/npc/KNpc.h"

/// A character's name as TCVN3 text: only a player's blanks are kept as a byte of their own.
inline std::string ShownName(const KNpc& npc) {
    return npc.IsPlayerKind() ? PlayerNameInText(npc.m_szName) : npc.m_szName;
}
