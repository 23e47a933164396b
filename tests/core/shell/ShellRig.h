#pragma once

#include "core/item/KItemSet.h"
#include "core/npc/KNpc.h"
#include "core/player/KPlayer.h"
#include "core/player/KSellItem.h"
#include "core/shell/KCoreShell.h"
#include "tests/core/CoreRig.h"
#include "tests/core/ItemTables.h"
#include "tests/core/SkillTables.h"
#include "tests/net/MessageBytes.h"

#include <gtest/gtest.h>
#include <string>
#include <utility>
#include <vector>

using Lines = std::vector<std::string>;

template <class Kind>
auto Ask(const Kind& kind) {
    return g_pCoreShell->GetGameData(kind);
}

template <class Kind>
auto Request(const Kind& kind) {
    return g_pCoreShell->OperationRequest(kind);
}

/// A core with a game scene and the own character, who has 1,000 in money, in a town.
struct ShellRig : CoreRig {
    explicit ShellRig(const std::function<void(GameFolder&)>& addFiles = {})
        : CoreRig([&](GameFolder& files) {
              SkillTables::Usual()(files);
              if (addFiles) addFiles(files);
          }) {}

    /// The item's index. Their server ids count from 0x71.
    int Own(ItemRecipe recipe, ItemPos pos = {pos_equiproom}, int stack = 1) {
        recipe.stack = stack;
        const int item = ItemSet.AddCilentItem(recipe);
        Item[item].m_ID = m_nextId++;
        Item[item].m_Usable = true;
        if (Item[item].m_Stackable) Item[item].m_StackCount = Item[item].m_Durability = stack;
        EXPECT_TRUE(items.Add(item, pos));
        return item;
    }

    void FillBag() {
        while (const auto room = items.SearchPosition(1, 1)) Own(TestItems::kLetter, *room);
    }

    /// One more sword in the stall of character 0x2000, at cell (2, 3), with the server id 0x99.
    static void SeeInStall(int priceWord) {
        g_cSellItem.ViewTrade(0x2000);
        practice::Message goods({157, 122});
        goods.Put(1, 0x99).Put<uint8_t>(16, 1).Put<uint16_t>(82, kItemTableVersion).Put(118, 50);  // its durability
        g_cSellItem.GetData(PacketReader(goods.Put(92, priceWord).Put(96, 2).Put(100, 3).Put<uint16_t>(112, 1)));
    }

    /// What the server got since the last call. All else that was written down goes too, and the item list is free again.
    Lines Sent() {
        Lines lines;
        for (const Bytes& message : wire) lines.push_back(MessageWords(message));
        Forget();
        items.UnlockOperation();
        return lines;
    }

    /// The boxes and system messages since the last call.
    Lines Told() {
        Lines lines = std::exchange(scene.boxes, {});
        for (const std::string& text : SystemMessages()) lines.push_back(text);
        changes.clear();
        return lines;
    }

    RecordingGameWorld& scene = Plug<RecordingGameWorld>(g_pGameWorld);
    KNpc& own = Npc[EnterWorld({.money = 1000, .storedMoney = 300, .fightStance = false},
                               {{53, 1}, {SkillTables::kFireball, 3}})];
    KPlayer& player = ClientPlayer();
    KItemList& items = player.m_ItemList;

private:
    uint32_t m_nextId = 0x71;
};

/// Messages as `MessageBytes` reads them, in the form that `ShellRig::Sent` gives.
inline Lines Messages(Lines written) {
    for (std::string& words : written) words = MessageWords(MessageBytes(words));
    return written;
}
