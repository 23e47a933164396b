#pragma once

#include "core/item/ItemRecipe.h"
#include "core/records/PlayerRecords.h"
#include "net/PacketReader.h"

#include <cstdint>

// What the views of another player's equipment and stall share.

/// An item as both messages describe it, in 87 bytes.
struct ViewedItem {
    uint32_t id = 0;  ///< 0: none
    GenerationKind kind = GenerationKind::Ordinary;
    ItemRecipe recipe;

    static ViewedItem Read(PacketReader&);
};

/// With the id alone when the character is out of view.
KUiPlayerItem ViewedPlayer(uint32_t npcId);
