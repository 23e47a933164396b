/*
 * Sets up what the tests of the item windows share: a running game scene with small made-up
 * pictures and tables, and a server that owns the player's items. Give puts an item on the server
 * and answers the client's index for it; Tap acts on the stage, and Pass lets server and frames
 * run on in turns until the result can be seen.
 */
#pragma once

#include "base/common/KStrBase.h"
#include "base/text/Literals.h"
#include "core/item/KItem.h"
#include "core/player/KPlayer.h"
#include "core/shell/SystemMessage.h"
#include "game/ports/ItemPort.h"
#include "game/windows/WindowRegistry.h"
#include "tests/core/ItemServer.h"
#include "tests/core/ItemTables.h"
#include "tests/game/GameRig.h"
#include "ui/WindowPorts.h"

#include <gtest/gtest.h>

using namespace std::chrono_literals;
using engine::Vec2;
using practice::Goods;
using practice::ItemPlace;

/// The game scene with the item windows, and a server for the player's items. Of the items, the token has no picture.
struct ItemWindowTest : testing::Test {
    // The two differ only in their detail, which is enough to keep them from merging.
    static constexpr Goods kPotions{.genre = 1, .largestStack = 200},
        kManaPotions{.genre = 1, .detail = 1, .largestStack = 200};
    static constexpr Goods kToken{.genre = 4, .detail = 1},
        kArmor{.detail = 2, .width = 2, .height = 3, .parts = 1 << 1};
    // Three different sizes, so the size of a picture tells which sprite it is.
    static constexpr int kPictureSide = 32, kQuestionSide = 11, kScrapSide = 12;

    // Static, because the rig calls it while the fixture is still being built.
    static void AddFiles(GameFolder& folder) {
        AddItemTables(folder);
        AddPicture(folder, "ui/item/ui_item.png", 325, 624);
        AddPicture(folder, "ui/state/immediacybox.png", 56, 187);
        for (const std::string look : {"normal", "pressed"})
            AddPicture(folder, "ui/inventory/expand_" + look + ".png", 8, 8);
        const auto addSprite = [&](const std::string& name, int width, int height) {
            folder.AddLoose(g_StrLower(Gbk(name + ".spr")), TestSprite{width, height}.Bytes());
        };
        addSprite("spr/item/test", kPictureSide, kPictureSide);
        addSprite("spr/item/large", 200, 100);
        addSprite("spr/item/cucsat", kScrapSide, kScrapSide);
        addSprite("spr/others/问号", kQuestionSide, kQuestionSide);
        addSprite("spr/ui3/特殊对话条/输入文字条2", 120, 80);
        for (const std::string name : {"confirm", "cancel"}) addSprite("ui/task/btn_" + name + "_small", 48, 22);
        // Columns and rows that are open at a level: 4 cells at the first and 12 at the second.
        folder.AddLoose("settings/partner/partner_bag.ini", "[Level]\nLevel1=2,2\nLevel2=3,4\n");
        FillItemPort();
    }
    // The port is global and would outlast the test. It is emptied while the rig still stands.
    ~ItemWindowTest() override { g_ItemWindows = {}; }

    /// The item's index.
    int Give(const Goods& goods, GridCell at, int amount = 1, ItemPlace place = ItemPlace::Bag) {
        // The server answers its own number for the item, while the client's tables go by index,
        // so it has to be looked up.
        const int item = list.SearchID(server.Give(goods, amount, {place, at.x, at.y}));
        if (goods != kToken) Item[item].m_ImagePath = "\\spr\\item\\test.spr";
        return item;
    }
    GridCell CellOf(int item) const {
        const ItemPos pos = list.Slot(list.FindSame(item)).pos;
        return {pos.x, pos.y};
    }
    // A round counts as 100ms but runs the server for 50ms and then three frames. The usual 600ms
    // are six rounds; a shorter rest still gets a whole round.
    void Pass(std::chrono::milliseconds time = 600ms) {
        for (auto passed = 0ms; passed < time; passed += 100ms) {
            server.Run(50ms);
            rig.Frames(3);
        }
    }
    /// Stands for a window of this kind.
    void OpenEmpty(WorldWindowTag kind) {
        world.windows().Open(kind, [](const OnClose&) { return engine::Node::create(); });
    }
    void Tap(const engine::test::Target& target) {
        stage.tap(target);
        rig.Frames(2);
    }
    bool Said(std::string_view text) const {
        // It must be the only message. An empty text never counts, so a caption that is missing
        // fails the test.
        return !text.empty() && rig.SystemMessages() == std::vector{SystemText(text)};
    }

    // The order matters: what follows is taken from the rig or needs the game that Play starts,
    // and the server is destroyed before the rig.
    GameRig rig{AddFiles};
    engine::test::Stage& stage = rig.stage;
    KgameWorldVN& world = rig.Play();
    KItemList& list = ClientPlayer().m_ItemList;
    ItemServer server{rig};
};
