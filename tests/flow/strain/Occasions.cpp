// What there is to do in the sample world, each in a few steps.

#include "core/item/KItem.h"
#include "core/send/Senders.h"
#include "core/shell/KCoreShell.h"
#include "core/world/KNpcSet.h"
#include "engine/widget/ListView.h"
#include "game/KgameWorldVN.h"
#include "game/chat/PendingRequests.h"
#include "game/windows/Openers.h"
#include "sample/server/game/Chat.h"
#include "sample/server/game/Entering.h"
#include "sample/server/game/Experience.h"
#include "sample/server/game/Fighting.h"
#include "sample/server/game/Foundry.h"
#include "sample/server/game/Items.h"
#include "sample/server/game/Loot.h"
#include "sample/server/game/Marketplace.h"
#include "sample/server/game/Monsters.h"
#include "sample/server/game/Realm.h"
#include "sample/server/game/Trade.h"
#include "sample/server/game/Visits.h"
#include "tests/flow/strain/RoughRoad.h"

using namespace practice;
using namespace sample::ItemId;
using namespace sample::MapId;
using Own = practice::Player;

// Looks through all maps and goes by the name of the place, not by where the player stands,
// because Choose brings players over to the own one. Null if nobody has that place.
static Own* PlayerAt(Realm& realm, std::string_view place) {
    for (auto& [id, map] : realm.Maps())
        for (Being* const being : map.beings)
            if (being->place && being->place->name == place) return being->AsPlayer();
    return nullptr;
}

// Items outside the bag proper, such as worn or stored ones, do not count. The result points into
// the bag's own list, so it has to be used before the bag changes.
static const OwnedItem* FindInBag(const Own& own, sample::ItemKind kind) {
    for (const OwnedItem& item : own.bag.Items())
        if (item.spot.place == ItemPlace::Bag &&
            sample::ItemKind{item.goods.genre, item.goods.detail, item.goods.particular} == kind)
            return &item;
    return nullptr;
}

// Makes up for what earlier occasions used up. The order matters: life is restored after a
// revival, and missing kinds are given after the surplus has been taken, which may have removed
// one of them.
void RoughRoad::Refit() {
    Have([](Realm& realm, practice::Player& own) {
        constexpr int kMostInBag = 12, kMoney = 200'000, kCoins = 2000;
        if (!own.IsAlive()) Revive(realm, own);
        Restore(own, own.mostLife, own.mostMana);
        // The loop runs over a copy, as Take changes the bag. With 15 items in the bag, the last
        // three go.
        for (int count = 0; const OwnedItem& item : std::vector(own.bag.Items()))
            if (item.spot.place == ItemPlace::Bag && ++count > kMostInBag) own.Send(own.bag.Take(item.id));
        for (const sample::ItemKind kind : {Ring, LifePotion, Mask, Mount})
            if (!FindInBag(own, kind)) GiveItem(realm, own, realm.items.Plain(kind).goods, 9);
        // Given only below half, so a purse of 100,000 or more stays as it is.
        if (own.bag.money.carried < kMoney / 2) GiveMoney(own, kMoney);
        if (own.bag.money.coins < kCoins / 2) GiveCoins(own, kCoins);
    });
}

void RoughRoad::Act(const std::string& act, const std::string& value) {
    Have([&](Realm& realm, practice::Player& own) { realm.rules.acts.at(act)(realm, own, value); });
}

void RoughRoad::GoTo(int map, std::string_view place) {
    Have([&](Realm& realm, practice::Player& own) {
        Travel(realm, own, realm.MapOf(map), realm.MapOf(map).PlaceOf(place).at + Point{-40, 60});
    });
}

/// The server brings the player of that place, and the entry of its card is tapped.
void RoughRoad::Choose(std::string_view player, std::string_view action) {
    // Filled in on the server's side and read here afterwards. It stays 0 if nobody has that
    // place.
    uint32_t id = 0;
    Have([&](Realm& realm, practice::Player& own) {
        practice::Player* const other = PlayerAt(realm, player);
        if (!other) return;
        Travel(realm, *other, *own.map, realm.FreePointNear(*own.map, own.at, 90));
        id = other->id;
    });
    // Gives the client time to learn of the player who has just arrived, as NpcSet has to find the
    // id in the next step.
    Pass(0.5s);
    if (g_GameWorld) g_GameWorld->openers().OpenSelNpcDialog(NpcSet.SearchID(id));
    Press({"target card", action});
}

// The client's items are named after their ids, which are looked up in the server's bag: id 57
// gives "item_57". Without an item of that kind the name becomes "item_0".
void RoughRoad::PressItem(sample::ItemKind kind, std::string_view button) {
    uint32_t id = 0;
    server.Do(character, [&](Realm&, practice::Player& own) {
        if (const OwnedItem* const item = FindInBag(own, kind)) id = item->id;
    });
    Press({"item_" + std::to_string(id), button});
}

// Each entry is a name and two steps. The first has to set up what it needs by itself, because a
// round may have skipped the second step of the occasion before. The second has to bear that lies
// have closed windows or ended the world in between, hence the checks for null and for counts.
std::span<const RoughRoad::Occasion> RoughRoad::Occasions() {
    using R = RoughRoad&;
    using Player = practice::Player;
    static constexpr auto pressRow = [](R r, std::string_view name, int row) {
        // The cast yields null for a missing node as well as for one that is no list, and a row
        // beyond the count is ignored. Rows count from 0, so row 1 needs two entries.
        const auto* const list = dynamic_cast<engine::ListView*>(r.stage.find(name));
        if (list && row < list->count()) r.stage.tap(list->row(row)->worldBounds().center());
        r.Pass(2 * kFrame);
    };
    static constexpr auto answerAll = [](R r) {
        // Stops as soon as there is no request to open, and after four at the latest, so that
        // requests that keep coming cannot hold it.
        for (int request = 0; request < 4 && r.Press("message"); request++) r.Press("agree");
    };
    static constexpr Occasion kOccasions[] = {
        {"fight",
         [](R r) {
             r.GoTo(Field, "arrival");
             r.Have([](Realm& realm, Player& own) {
                 const Point near = realm.FreePointNear(*own.map, own.at, 90);
                 Being& foe = Spawn(realm, realm.tables.FigureOf("goblin_elite"), *own.map, near);
                 // With one point of life left, the first hit that does damage is enough.
                 foe.life = 1;
                 Cast(realm, own, realm.tables.skills.at(sample::SkillId::Shield), AimAt(own));
                 // A potion and some money lie at the player's feet, one for each of the two
                 // "pick" presses that follow the fight.
                 DropItem(realm, *own.map, own.at, realm.items.Plain(ManaPotion).goods, 2);
                 DropMoney(realm, *own.map, own.at, 30);
             });
         },
         [](R r) {
             r.Pass(1s);
             r.Press("main_skill");
             r.Pass(1.5s);
             r.Press({"pick", "pick", "sit"});
             SendClientCmdRequestNpc(1);
         }},
        {"death",
         [](R r) {
             r.GoTo(Field, "arrival");
             r.Have([](Realm& realm, Player& own) { Hurt(realm, own, 1'000'000); });
         },
         [](R r) {
             // The button can only be there once the client has learned of the death, so it is
             // awaited before it is pressed.
             r.Await("return");
             r.Press("return");
         }},
        {"enmity",
         [](R r) {
             r.GoTo(Field, "arrival");
             r.Choose("sitter", "Cừu sát");
         },
         [](R r) { r.Pass(0.2s); }},
        {"points",
         [](R r) {
             r.Have([](Realm& realm, Player& own) { GiveExperience(realm, own, 300 * own.level); });
             r.Press({"role", "skills"});
         },
         [](R) {
             ClientPlayer().ApplyAddBaseAttribute(PlayerAttribute{2}, 1);
             ClientPlayer().ApplyAddSkillLevel(sample::SkillId::Fireball, 1);
         }},
        {"bag", [](R r) { r.Press("items"); },
         [](R r) {
             r.PressItem(Mask, "Sử dụng");
             r.PressItem(LifePotion, "Sử dụng");
             // The server changes the bag and enters the player anew while the window with the
             // items may still be open, so the client has to exchange them under a window that
             // shows them.
             r.Have([](Realm& realm, Player& own) {
                 if (const OwnedItem* const ring = FindInBag(own, Ring)) own.Send(own.bag.SetAmount(ring->id, 7));
                 Dress(realm, own, Mask);
                 Enter(realm, own, *own.map, own.at);
             });
         }},
        {"chat",
         [](R r) {
             r.Have([](Realm& realm, Player& own) {
                 // Both lines carry markup: a colour that is not closed again, and a link to an
                 // item.
                 own.Send(WhisperLine("Ai", Tcvn3("chào <color=red>bạn")));
                 own.Send(ChannelLine(ChannelOf(realm, "World"), "Ai", "xem <item=0,0,0,1,0> \6\x0B"));
             });
             r.Act("news");
             if (g_GameWorld) g_GameWorld->openers().playerfunCallback();
         },
         [](R r) {
             for (const char* const line : {"Xin chào", "/Lâm Phong : chào huynh", "/Ai Đó : alo"}) {
                 r.Write("chat input", line);
                 r.Press("chat send");
             }
         }},
        {"talk",
         [](R r) {
             r.GoTo(Village, "guide");
             r.Pass(0.4s);
             r.Press("talk");
         },
         [](R r) {
             r.Pass(1s);
             r.Press({"answer_0", "answer_2"});
         }},
        {"clerk", [](R r) { r.Act("say", "clerk"); },
         [](R r) {
             r.Press({"answer_0", "page", "page", "page"});
         }},
        {"hand-in",
         [](R r) {
             // Given only if there is none, as a round that skips the second step leaves the
             // letter in the bag.
             r.Have([](Realm& realm, Player& own) {
                 if (!FindInBag(own, Letter)) GiveItem(realm, own, realm.items.Plain(Letter).goods);
             });
             r.Act("handin", "Thư?");
         },
         [](R r) {
             r.PressItem(Letter, "Đặt vào");
             r.Press("btn_confirm_small");
             r.Act("reward", "Quà");
         }},
        {"inputs", [](R r) { r.Act(r.chance.OneIn(2) ? "number" : "text", "?"); },
         [](R r) {
             // "12" suits either box that the first step may have opened, the one for a number and
             // the one for text.
             r.Write("input", "12");
             r.Press("btn_confirm_small");
         }},
        {"rankings", [](R r) { r.Press("bxh"); }, [](R r) { pressRow(r, "rankings", 1); }},
        {"battle",
         [](R r) {
             r.Act("battle");
             r.Press("guide");
         },
         [](R r) { r.Pass(1.5s); }},
        {"shop",
         [](R r) {
             r.GoTo(Village, "grocer");
             r.Act("shop", "1");
         },
         [](R r) { r.PressItem(Ring, "Bán"); }},
        {"treasure shop",
         [](R r) {
             r.GoTo(Village, "arrival");
             r.Press("shop");
             r.Pass(0.6s);
             if (g_GameWorld) g_GameWorld->openers().open2CloseItemPad(false);
         },
         [](R r) {
             if (const auto tabs = r.stage.findAll("tab"); tabs.size() > 2)
                 r.stage.tap(tabs[2]->worldBounds().center());
             r.Pass(0.4s);
             r.Press({"buy", "confirm"});
         }},
        {"stall",
         [](R r) {
             uint32_t keeper = 0;
             r.GoTo(Village, "stallkeeper");
             // The client's call needs the keeper's id, so it is taken from the server first. The
             // sample world must have a player at that place.
             r.Have([&](Realm& realm, Player&) { keeper = PlayerAt(realm, "stallkeeper")->id; });
             ClientPlayer().OpenBaiTan(keeper);
             r.Pass(0.3s);
         },
         [](R r) { r.Pass(0.2s); }},
        {"own stall",
         [](R r) {
             r.GoTo(Village, "arrival");
             r.Press({"items", "btn_pricing"});
             r.PressItem(Ring, "price-money");
             r.Write("price-input", "25");
             r.Press({"price-confirm", "btn_title"});
             r.Write("input", "Đồ cũ");
             r.Press("btn_confirm_small");
         },
         [](R r) {
             r.Press("btn_sell");
             r.Pass(0.6s);
             r.Press("btn_sell");
         }},
        {"marketplace",
         [](R r) {
             // The goods have to be there before the window opens, or there would be no card to
             // buy from.
             r.Have([](Realm& realm, Player&) { FillMarketplace(realm, 12); });
             r.Press("chotroi");
             r.Pass(1.2s);
         },
         [](R r) {
             r.Press({"card-buy", "card-buy"});
         }},
        {"trade",
         [](R r) {
             r.GoTo(Village, "trader");
             r.Have([](Realm& realm, Player& own) {
                 // Trade is proposed from both sides, so that the trader's request is there for
                 // answerAll to accept.
                 OfferTrade(realm, own, true);
                 AskToTrade(realm, *PlayerAt(realm, "trader"), own);
             });
             answerAll(r);
         },
         [](R r) {
             r.PressItem(Ring, "Đặt vào");
             r.Write("own-money", "77");
             // The pauses let the other side's answers arrive, as agreeing and confirming are two
             // separate stages.
             r.Pass(0.5s);
             r.Press("btn_agree_big");
             r.Pass(1s);
             r.Press("btn_confirm_big");
         }},
        {"wager",
         [](R r) {
             r.GoTo(Village, "trader");
             r.Pass(0.5s);
             r.Choose("trader", "OTT");
             r.Await("ott-title");
         },
         [](R r) {
             r.PressItem(LifePotion, "Đặt vào");
             r.Press({"ott-own-money", "ott-key-5", "ott-confirm", "bua:0", "ott-lock"});
             r.Pass(1s);
         }},
        {"storage", [](R r) { r.Act("storage"); },
         [](R r) {
             r.PressItem(Ring, "Cất vào");
             r.Press("deposit");
             r.Write("amount", "150");
             r.Press({"btn_confirm_small", "lock"});
             // Both boxes get the same code, the second being its repetition.
             for (const char* const box : {"code", "again"}) r.Write(box, "1234");
             r.Press("confirm");
         }},
        {"foundry",
         [](R r) {
             r.Act("materials", "0");
             r.Act("foundry");
             r.Press({"Compound", "Label_Refined_Blue_GemStone"});
             r.stage.tap(engine::Vec2{560, 560});
             r.Frame();
         },
         [](R r) {
             std::vector<OwnedItem> materials;
             r.Have([&](Realm& realm, Player& own) {
                 // Counts on the materials from the first step being the last in the bag: with 5
                 // of them and 12 items, the last five are taken. The minimum keeps the range
                 // inside a bag that holds fewer. They are copied, because the presses come after
                 // the server's turn.
                 const size_t count = std::min(MaterialsFor(realm, 0).size(), own.bag.Items().size());
                 materials.assign(own.bag.Items().end() - count, own.bag.Items().end());
             });
             for (const OwnedItem& item : materials) r.Press({"item_" + std::to_string(item.id), "Đặt vào"});
             r.Press("action");
             r.Pass(2s);
         }},
        {"party",
         [](R r) {
             r.GoTo(Village, "arrival");
             r.Act("visit");
             answerAll(r);
             r.Press({"friend", "team"});
         },
         [](R r) {
             // Leaves the party from the first step and takes up a second one, chooses its second
             // member for the appointment and leaves again, so that no party is meant to remain
             // for later rounds.
             r.Press({"btn_leave", "has party"});
             r.Act("visit");
             answerAll(r);
             pressRow(r, "members", 1);
             r.Press({"btn_appoint", "btn_leave"});
         }},
        {"another's sheet", [](R r) { r.Choose("rider", "Tin tức"); }, [](R r) { r.Pass(0.2s); }},
        {"founding", [](R r) { r.Act("guild_sheet"); },
         [](R r) {
             r.Write("guild_name", "Long Môn");
             r.Press({"bt_cam2", "confirm"});
             r.Act("visit");
             answerAll(r);
         }},
        {"guild",
         [](R r) {
             r.Act("guild", "0");
             r.Press("battle");
             r.Pass(0.3s);
         },
         [](R r) {
             // The row is tapped again for the second button, since the first may have changed the
             // list. Row 3 needs at least four members.
             for (const char* const button : {"appoint", "kick"}) {
                 pressRow(r, "members", 3);
                 r.Press({button, "elder", "confirm", "btn_confirm_small"});
             }
             r.Press({"btntonglist", "guild_1", "decwar"});
         }},
        {"assistant",
         [](R) {
             if (g_GameWorld) g_GameWorld->openers().autoCallback_(g_GameWorld);
         },
         [](R r) { r.Pass(0.2s); }},
        {"settings",
         [](R r) {
             r.Press({"settings", "options"});
         },
         [](R r) { r.Pass(0.2s); }},
        {"maps",
         [](R r) {
             r.Press({"cave", "world_map"});
         },
         [](R r) { r.Press("task"); }},
    };
    // The table is static, so the span and the entries drawn from it stay valid after the return.
    return kOccasions;
}
