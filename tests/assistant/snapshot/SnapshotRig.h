#pragma once

#include "assistant/ScreenPort.h"
#include "assistant/core/AutoPlayPort.h"
#include "assistant/core/AutoSettings.h"
#include "assistant/snapshot/KAutoSnapshotBuilder.h"
#include "core/item/KItemSet.h"
#include "core/world/KNpcSet.h"
#include "core/world/KObj.h"
#include "tests/assistant/nav/NavRig.h"
#include "tests/core/ItemTables.h"
#include "tests/core/SkillTables.h"

using namespace TestItems;
using practice::Message;
namespace Answer = practice::GameAnswer;
namespace Request = practice::GameRequest;
using Ids = std::vector<uint32_t>;

struct TestScreen : ScreenPort {
    std::set<ServiceWindow> open;

    bool Exists() const override { return true; }
    bool CheckOpenUI(ServiceWindow window) const override { return open.contains(window); }
    // Closes every window in the set, the dialog included, and not just the shop.
    void CloseShopUI() override { open.clear(); }
};

/// The town of the path tests with items and skills, and a builder that hears the server through the real port.
struct SnapshotRig : NavRig {
    static constexpr uint32_t kOwnId = 10001;
    static constexpr int kFireball = SkillTables::kFireball, kAura = SkillTables::kAura,
                         kBlessing = SkillTables::kBlessing, kLance = 20;

    // AddFiles is static because the base class gets it before this object exists. The members
    // below are made before this body runs, so the screen is plugged in by the time the skills
    // arrive, and the builder is reset only after them.
    SnapshotRig() : NavRig(AddFiles) {
        Plug<AutoPlayPort>(g_pAssistant);
        Receive(ServerSays::Skills({{53}, {1}, {kFireball, 3}, {kAura}, {kBlessing}, {kLance}}));
        builder.Reset(7);
        Forget();
    }

    static void AddFiles(GameFolder& folder) {
        AddItemTables(folder);
        SkillTables::Usual()
            .Skill(kBlessing, {{"CharAnimId", 11}})
            .Skill(kLance, {{"TargetEnemy", 1}, {"AttackRadius", 300}, {"Attrib", 2}, {"HorseLimit", 2}})(folder);
        folder.AddLoose("settings/obj/objdata.txt", "Name\tId\tKind\nitem\t0\tItem\nmoney\t0\tMoney\n");
        folder.AddLoose("settings/AutoBlueLootAttributes.txt", "Id\tName\n85\tlife\n");
    }

    /// So much later by the assistant's clock. After a second every scan is due.
    const KAutoSnapshot& Build(uint32_t laterMs = 1000) {
        // The time adds up over the calls: Build() and then Build(50) give 1000 and 1050. There is
        // one snapshot for the whole rig, so a test that compares two builds must copy the first.
        builder.Build(now += laterMs, 1, settings, hint, snapshot);
        return snapshot;
    }
    std::vector<AutoEventType> EventTypes() const {
        std::vector<AutoEventType> types;
        for (const KAutoEvent& event : snapshot.events) types.push_back(event.type);
        return types;
    }
    static Ids IdsOf(const auto& list) {
        Ids ids;
        for (const auto& entry : list) ids.push_back(entry.stable_id);
        return ids;
    }

    MapPoint Beside(int dx, int dy = 0) const { return {home.x + dx, home.y + dy}; }
    KNpc& Monster(uint32_t id, int dx, int dy = 0) { return Npc[Meet({.id = id, .x = home.x + dx, .y = home.y + dy})]; }
    KNpc& Person(uint32_t id, const std::string& name, int dx) {
        return Npc[Meet({.id = id, .x = home.x + dx, .y = home.y, .row = 1, .kind = 3, .camp = 6, .name = name})];
    }
    KNpc& OtherPlayer(uint32_t id, const std::string& name, int dx) {
        return Npc[Meet(ServerSays::OtherPlayer(id, name, home.x + dx, home.y))];
    }

    struct Loot {
        uint32_t id = 0;
        int dx = 20;
        std::string name = "thing";
        int money = 0;        ///< 0: it is an item of one cell
        bool marked = false;  ///< for inspection
    };
    // Give each loot its own id. The object is looked up by it after the message, and the search
    // takes the first match, so a repeated id could return an earlier object.
    KObj& Drop(const Loot& loot) {
        // The name starts at byte 35 and fills the rest, so "thing" makes a message of 40 bytes.
        Message message(Answer::SyncObject, 35 + loot.name.size());
        message.Put(4, loot.id)
            .Put(8, loot.money ? 2 : 1)
            .Put(12, home.x + loot.dx)
            .Put(16, home.y)
            .Put(20, loot.money);
        message.Put(24, 77).Put<uint8_t>(29, 1).Put<uint8_t>(32, 1).Put<uint8_t>(33, loot.marked ? 3 : 0);
        Receive(message.Text(35, loot.name));
        KObj& object = Object_.at(std::ranges::find(Object_, loot.id, &KObj::m_dwId) - Object_.begin());
        object.m_nLifeTime = 10000;
        return object;
    }

    /// Straight into the item list.
    KItem& Own(const ItemRecipe& recipe, const ItemPos& pos, int count = 1) {
        const int item = ItemSet.AddServerItem({}, recipe);
        ItemSet.SetID(item);
        // Set before the item is added, so the list receives it with its final count.
        Item[item].m_StackCount = count;
        // A place that is refused is reported, but the test goes on with an item that is in no
        // list.
        EXPECT_NE(items.Add(item, pos), 0);
        return Item[item];
    }

    /// The server asks, and the scene opens the window.
    void Ask(const std::string& text) {
        Message message(Answer::ScriptAction, 16 + text.size());
        // Byte 5 holds the number of separators and the field at 12 the length: "a|b|c" gives 2
        // and 5.
        Receive(message.Put<uint8_t>(5, std::ranges::count(text, '|'))
                    .Put<uint8_t>(7, 1)
                    .Put<int32_t>(12, text.size())
                    .Text(16, text));
        screen.open.insert(ServiceWindow::NpcDialog);
    }
    void OpenShop(int shop = 0) {
        Receive(Message(Answer::OpenSaleBox).Put(1, shop).Put(9, 1));
        screen.open.insert(ServiceWindow::NpcShop);
    }
    // The coordinates stay those of home, so Beside, Monster and Drop still place things around
    // the player on the new map.
    void TravelTo(int map) { EnterWorld({.map = map, .x = home.x, .y = home.y}); }

    // The order of these members matters: each is set up from the world that the base class has
    // already entered, and items needs player before it.
    TestScreen& screen = Plug<TestScreen>(g_pScreen);
    KPlayer& player = ClientPlayer();
    KItemList& items = player.m_ItemList;
    KNpc& own = *OwnNpc();
    const MapPoint home = Here();

    AutoSettings settings;
    KAutoRouteSamplingHint hint;
    KAutoSnapshotBuilder builder;
    KAutoSnapshot snapshot;
    uint32_t now = 0;
};
