/*
 * Walks the character by the world map and opens the windows for his kit, his sheet and another
 * player, on a client that plays against the sample server. Taps go to nodes found by name or by
 * caption, and what follows is compared with the server's own positions and items. Both tests
 * build on a fixture that hands out kits before the character enters, and each runs for both
 * parameter values. The steps inside a test depend on one another: a window opened by one tap must
 * stay open until the steps that use it are done.
 */
#include "assistant/nav/KPathFollower.h"
#include "core/item/KItem.h"
#include "core/player/KPlayer.h"
#include "core/world/KSubWorld.h"
#include "engine/widget/CheckBox.h"
#include "game/hud/MapPictures.h"
#include "sample/server/game/Items.h"
#include "sample/server/game/Realm.h"
#include "tests/flow/PlayRoad.h"
#include "ui/common/Captions.h"

using namespace sample;

namespace {

class MapRoad : public PlayRoad {
protected:
    // The kits are given before the base class sets up the road, so that the character already has
    // one when the test starts.
    void SetUp() override {
        server.GiveKits();
        PlayRoad::SetUp();
    }
    // Turns a point of the game's map into a place on the display. The picture is looked up on
    // each call, so the map window must be open. Its height goes into the conversion, and toWorld
    // then accounts for where the picture lies.
    engine::Vec2 OnMap(Point point) {
        const engine::Node& picture = *stage.find("map picture");
        return picture.toWorld(MapPicturePoint({point.x, point.y}, picture.contentSize().height));
    }
    // Judges by the server's position and not by the client's, so a walk that only the client has
    // made does not count. The goal is met within three cells.
    testing::AssertionResult ArrivesAt(Point goal) {
        // Without this check a walk that did not start would pass the wait below at once and be
        // reported as a wrong place.
        if (!g_fp.active) return testing::AssertionFailure() << "it does not walk";
        Until([] { return !g_fp.active; });
        Pass(1s);
        if (IsWithin(server.PositionOf(character), goal, 3 * practice::kCell)) return testing::AssertionSuccess();
        return testing::AssertionFailure() << "it stands at " << testing::PrintToString(Here());
    }
    // Expects the items window to be open and the piece to lie in the bag. The button in the
    // window is named by the item's id, not by its index in Item.
    void Wear(ItemKind kind) {
        const ItemListSlot slot = InBag(kind);
        Tap(stage.find("item_" + std::to_string(Item[slot.item].m_ID))->worldBounds().center());
        Tap("Sử dụng");
        Pass(1s);
    }
};
INSTANTIATE_TEST_SUITE_P(As, MapRoad, testing::Values(0, 1), PlayRoad::SexName);

}  // namespace

TEST_P(MapRoad, ThePlayerWalksByTheWorldMapAndFindsTheArrowOnTheGuide) {
    // The square is noted before the character is moved away, since it serves as the goal of two
    // walks and as the last place.
    const Point square = Here(), gate = server.PlaceOf(MapId::Village, "exit") + Point{-200, 200};
    const Point ferryman = server.PlaceOf(MapId::Village, "ferryman");
    PutAt(MapId::Village, gate);
    // The ferryman must be unknown to the client here, so his row in the map window cannot come
    // from a character nearby.
    ASSERT_FALSE(Known(IdOf(server, character, "ferryman")));
    Tap("world_map");

    Tap(OnMap(square));
    Pass(0.5s);
    EXPECT_TRUE(stage.find("map target")->isShown());
    SavePicture("map-walk");
    // A second tap on the same point ends the walk and hides the target that the first one brought
    // up.
    Tap(OnMap(square));
    EXPECT_FALSE(g_fp.active || stage.find("map target")->isShown());

    const auto rows = stage.findAll("caption");
    const auto isFerryman = [](const engine::Node* caption) { return caption->shownText() == "Lão lái đò"; };
    ASSERT_EQ(std::ranges::count_if(rows, isFerryman), 1);
    // The caption is a child of its row, and it is the row that takes the tap.
    engine::Node* const row = (*std::ranges::find_if(rows, isFerryman))->parent();
    // A row that is scrolled out of view is not the node that gets a touch at its centre. The list
    // is turned by one notch at a time until it is, with half a second for it to settle.
    while (stage.whoGets(row->worldBounds().center()) != row) {
        stage.wheel(stage.find("map people")->worldBounds().center(), 1);
        Pass(0.5s);
    }
    Tap(row);
    EXPECT_EQ(stage.textOf("map x"), std::to_string(ferryman.x / 256));
    EXPECT_TRUE(ArrivesAt(ferryman));

    // The map's coordinates are the point divided by 256 across and by 512 down, rounded down. An
    // x of 51,300 becomes 200 and leads back to 51,200, so the goal below is worked out from the
    // typed numbers and not from the square itself.
    const Point typed{square.x / 256, square.y / 512};
    Type("map x", std::to_string(typed.x));
    Type("map y", std::to_string(typed.y));
    Tap("search");
    EXPECT_EQ(stage.textOf("map coordinates"), std::to_string(typed.x) + "/" + std::to_string(typed.y));
    SavePicture("map-search");
    EXPECT_TRUE(ArrivesAt({typed.x * 256, typed.y * 512}));

    Type("map x", "99999");
    Tap("search");
    EXPECT_TRUE(stage.shows("Không thể đến được nơi này."));
    Tap(engine::Vec2{500, 30});
    Tap("close");

    Tap("cave");
    EXPECT_TRUE(stage.find("guide arrow")->isShown());
    // The arrow's parent is the guide's own box. Its whole rectangle must keep clear of both chat
    // buttons.
    const engine::Rect guide = stage.find("guide arrow")->parent()->worldBounds();
    for (const char* const button : {"chat handle", "chat collapse"})
        EXPECT_FALSE(guide.intersects(stage.find(button)->worldBounds())) << button << " lies on the guide";
    SavePicture("map-guide");
    Tap("close");
    EXPECT_FALSE(stage.find("hunting guide"));
    PutAt(MapId::Village, square);
}

TEST_P(MapRoad, ThePlayerReadsTheKitHidesMantleAndMaskAndLooksAtAnother) {
    Tap("items");
    Pass(0.5s);
    SavePicture("kit");
    EXPECT_EQ(stage.textOf("money"), MoneyText(20'000, 0));
    EXPECT_EQ(stage.textOf("coins"), MoneyText(500, 1));
    std::vector<practice::OwnedItem> kit;
    // The items are copied inside Do, so the loop can tap its way through them without touching
    // the server's player.
    server.Do(character, [&](practice::Realm&, practice::Player& player) { kit = player.bag.Items(); });
    // The number counts just the pieces that pass the filter, so the pictures are numbered without
    // gaps.
    for (int number = 0; const practice::OwnedItem& item : kit) {
        if (item.spot.place != practice::ItemPlace::Bag || item.goods.genre != 0) continue;
        Tap(stage.find("item_" + std::to_string(item.id))->worldBounds().center());
        ASSERT_TRUE(Reaches("tooltip"));
        SavePicture("kit-" + std::to_string(++number));
        Tap(engine::Vec2{300, 20});
        // The server's id is turned into the client's index first. A piece with 20 on the server
        // must show 20 here or -1; any other figure means that the two sides disagree.
        const int durability = Item[ClientPlayer().m_ItemList.SearchID(item.id)].m_Durability;
        EXPECT_TRUE(durability == item.amount || durability == -1) << durability << " instead of " << item.amount;
    }
    EXPECT_EQ(stage.findAll("border").size(), 4u) << "purple, platinum and two gold pieces";
    // Has to happen while the items window is still open, as Wear looks for its buttons there.
    for (const ItemKind kind : {ItemId::Cape, ItemId::Mask}) Wear(kind);
    EXPECT_EQ(Own().m_nMaskTemplate, TemplateId::Goblin);
    Tap("close");

    Tap("role");
    for (const std::string box : {"role-mantle-check", "role-mask-check"}) {
        // Looks the box up on each call instead of keeping a pointer, so the answer does not
        // depend on the node outliving the taps.
        const auto isTicked = [&] { return static_cast<engine::CheckBox*>(stage.find(box))->isSelected(); };
        EXPECT_TRUE(isTicked()) << box;
        Tap(box);
        // The box must still be unticked after three seconds, not merely right after the tap.
        Pass(3s);
        EXPECT_FALSE(isTicked()) << box;
    }
    EXPECT_EQ(Own().m_nMaskTemplate, 0);
    SavePicture("sheet-worn");
    Tap("close");

    const uint32_t stroller = IdOf(server, character, "stroller");
    ASSERT_TRUE(Known(stroller));
    TapCharacter(*Known(stroller));
    // The second entry is reached through the first, so each name is awaited before it is tapped.
    for (const char* const name : {"target card", "Tin tức"}) {
        ASSERT_TRUE(Reaches(name));
        Tap(stage.find(name)->worldBounds().center());
        Pass(0.3s);
    }
    ASSERT_TRUE(Reaches("viewed player"));
    EXPECT_EQ(stage.textOf("view-name"), "Lâm Phong");
    SavePicture("viewed-player");
    Tap(stage.find("Cloth")->worldBounds().center());
    EXPECT_TRUE(stage.find("tooltip"));
    // Wear uses this button on the character's own pieces; on another player's piece it must be
    // missing.
    EXPECT_FALSE(stage.find("Sử dụng"));
    SavePicture("viewed-piece");
    Tap(engine::Vec2{100, 20});
    Tap("close");
    EXPECT_FALSE(stage.find("viewed player"));

    server.Switch(character, MapId::Field);
    ASSERT_TRUE(Until([] { return SubWorld.m_nMapId == MapId::Field; }, 1s));
    ASSERT_TRUE(ReachesWorld());
    Pass(1s);
    // Looks at all chat lines on the stage, so a complaint about wear is found wherever it stands
    // among them.
    for (const engine::Node* const line : stage.findAll("chat text"))
        EXPECT_EQ(line->shownText().find("hỏng"), std::string::npos) << "what lies in the bag does not wear";
}
