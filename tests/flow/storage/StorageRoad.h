#pragma once

#include "core/item/KItem.h"
#include "game/KgameWorldVN.h"
#include "game/windows/WindowRegistry.h"
#include "tests/flow/PlayRoad.h"
#include "ui/common/GameWindow.h"

/// The player deals with a person of the village.
class StorageRoad : public PlayRoad {
protected:
    static KItemList& Items() { return ClientPlayer().m_ItemList; }

    /// The answers count from 0.
    void TalkTo(std::string_view person, std::initializer_list<int> answers) {
        constexpr Point kBeside{-40, 60};
        PutAt(sample::MapId::Village, server.PlaceOf(sample::MapId::Village, person) + kBeside);
        Pass(0.5s);
        TapCharacter(*Known(IdOf(server, character, person)));
        for (const int answer : answers) {
            const std::string name = "answer_" + std::to_string(answer);
            ASSERT_TRUE(Until([&] { return stage.find(name); }, 5s));
            Tap(stage.find(name)->worldBounds().center());
            Pass(0.5s);
        }
    }

    /// Taps an item in a window, and a button of its tooltip.
    void Press(WorldWindowTag window, uint32_t itemId, const std::string& button) {
        const engine::Node& frame = dynamic_cast<GameWindow&>(*g_GameWorld->windows().Find(window)).frame();
        const engine::Node* const picture = frame.child("item_" + std::to_string(itemId));
        ASSERT_TRUE(picture) << button;
        Tap(picture->worldBounds().center());
        Tap(button);
        Settle();
    }

    void Settle() {
        Pass(0.7s);
        EXPECT_EQ(Differences(), "");
        EXPECT_EQ(Items().Hand(), 0);
    }
};
