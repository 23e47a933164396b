/*
 * Lets the assistant pick up blue loot by a rule and follows both items on the server. The rule
 * comes from attributes read on the client, because the server's goods carry a seed and not its
 * outcome. Drop, Lies and Owns then ask the server what lies on the ground and what is in the bag,
 * so the verdict does not rest on the client's own view.
 */
#include "assistant/core/KAutoPlayCore.h"
#include "assistant/core/ZqAutoLootAttributes.h"
#include "assistant/snapshot/ServerReports.h"
#include "base/text/Literals.h"
#include "core/item/KItem.h"
#include "core/player/KPlayer.h"
#include "core/world/KObj.h"
#include "sample/server/game/Items.h"
#include "sample/server/game/Loot.h"
#include "sample/server/game/Realm.h"
#include "tests/flow/Road.h"

using practice::Goods;
using practice::Realm;

namespace {

/// The sample script judges blue loot, which works only if every step of a pickup is reported to the assistant.
class InspectionRoad : public Road {
protected:
    void SetUp() override {
        UseDisplay(kDisplays[0]);
        ASSERT_TRUE(EnterAsNew("Vân Phong"));
        server.Calm();
        server.Put(character, sample::MapId::Field, server.PlaceOf(sample::MapId::Field, "arrival"));
        Pass(1s);
    }
    void TearDown() override { ExpectNoComplaints(); }
    // The cast cuts off the remainder: 1s makes 18 steps and 0.2s makes 3.
    void Pass(engine::Seconds time) { stage.step(55ms, static_cast<int>(time / 55ms)); }

    Goods BlueArmor(uint32_t seed) {
        Goods goods;
        server.Do([&](Realm& realm) { goods = Blue(realm.items.Plain(sample::ItemId::LeatherArmor).goods, seed); });
        return goods;
    }

    /// Only the client knows what a seed makes, so it is lent the item.
    MagicAttribs AttributesOf(const Goods& goods) {
        uint32_t id = 0;
        server.Do(character, [&](Realm&, practice::Player& player) {
            // The id is stored while the item is being built, since it is needed afterwards to
            // find the item on the client and to take it back. The bag must have a free spot, as
            // the result is dereferenced.
            player.Send(player.bag.Give({id = player.bag.NewId(), goods, 1, *player.bag.FreeSpot(goods)}));
        });
        Pass(0.2s);
        // Makes a copy, because the item is taken away again on the next line.
        const MagicAttribs attributes = Item[ClientPlayer().m_ItemList.SearchID(id)].m_MagicAttribs;
        server.Do(character, [&](Realm&, practice::Player& player) { player.Send(player.bag.Take(id)); });
        return attributes;
    }

    uint32_t Drop(const Goods& goods) {
        uint32_t id = 0;
        server.Do(character, [&](Realm& realm, practice::Player& player) {
            // Drops at the player's own position, so the thing lies within reach at once.
            id = DropItem(realm, *player.map, player.at, goods, AmountOfNew(realm, goods));
        });
        return id;
    }
    bool Lies(uint32_t thing) {
        bool lies = false;
        server.Do([&](Realm& realm) { lies = realm.FindThing(thing); });
        return lies;
    }
    bool Owns(const Goods& goods) {
        bool owns = false;
        server.Do(character, [&](Realm&, practice::Player& player) {
            // Compares the goods, since the id that Drop returns belongs to the thing on the
            // ground and not to the item in the bag.
            owns = std::ranges::count(player.bag.Items(), goods, &practice::OwnedItem::goods) > 0;
        });
        return owns;
    }
};

}  // namespace

TEST_F(InspectionRoad, TheScriptKeepsOneBlueItemAndThrowsAnotherAway) {
    const Goods good = BlueArmor(1), poor = BlueArmor(2);
    const KMagicAttrib wanted = AttributesOf(good)[0];
    // The rule asks for the first attribute of the good item with exactly its value.
    const RUAutoBlueLootRule rule{static_cast<int>(wanted.attribId), RUAutoBlueLootRule::kEqual, wanted.value1};
    ASSERT_TRUE(ZqAutoLootAttributes::Catalog().Find(rule.AttributeId)) << rule.AttributeId;
    // The poor item must miss the rule with all its attributes, or the test could not tell the two
    // apart.
    for (const KMagicAttrib& other : AttributesOf(poor))
        ASSERT_FALSE(rule.IsMetBy(static_cast<int>(other.attribId), other.value1));

    KAutoPlayCore& assistant = KAutoPlayCore::getInstance();
    AutoSettings& settings = assistant.Settings();
    settings.Pick.PickAll = settings.Pick.RunToPick = settings.RU.Loot.BlueLootEnabled = true;
    settings.RU.Loot.BlueLootRules = {rule};
    assistant.NotifySettingsChanged();
    assistant.StartAuto();

    const uint32_t first = Drop(poor), second = Drop(good);
    Pass(8s);
    // Both things must be gone, the poor one too: it is picked up first and judged in the bag.
    EXPECT_FALSE(Lies(first) || Lies(second));
    EXPECT_TRUE(Owns(good));
    EXPECT_FALSE(Owns(poor));
    // As both dropped things are gone, an item on the ground now is the one thrown away, under a
    // new id.
    const auto thrown = std::ranges::find(Object_, ObjKind::Item, &KObj::m_Kind);
    ASSERT_NE(thrown, Object_.end());
    const uint32_t again = thrown->m_dwId;

    const uint32_t moneyRevision = ZqAutoMoneySyncRevision;
    // The coins show that the assistant still picks things up during these 3 s, so the thrown item
    // stays because it is left alone and not because the assistant is idle.
    server.Do(character, [&](Realm& realm, practice::Player& player) { DropMoney(realm, *player.map, player.at, 5); });
    Pass(3s);
    // Exactly one more: the pickup of the money has to be reported once.
    EXPECT_EQ(ZqAutoMoneySyncRevision, moneyRevision + 1);
    EXPECT_TRUE(Lies(again));
    EXPECT_TRUE(assistant.IsRunning()) << assistant.GetProgressText();
}
