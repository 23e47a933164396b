/*
 * Weighs an assistant tick, whose script only looks, against a logic frame of the client, both in
 * the same crowded world. The constructor enters the world, fills it and the bag, sets the
 * options, and only then starts the script. Afterwards the two measured calls share that world:
 * frames keep its characters walking, and ticks take stock of them.
 */
#include "assistant/ScreenPort.h"
#include "assistant/core/AutoSettings.h"
#include "assistant/core/Backends.h"
#include "core/item/KItemSet.h"
#include "core/npc/KNpc.h"
#include "core/player/KPlayer.h"
#include "core/shell/KCoreShell.h"
#include "core/world/KNpcSet.h"
#include "core/world/KObj.h"
#include "tests/assistant/ScriptPack.h"
#include "tests/bench/Bench.h"
#include "tests/core/CoreRig.h"
#include "tests/core/ItemTables.h"

#include <memory>
#include <stdexcept>

namespace {

struct Screen : ScreenPort {
    bool Exists() const override { return true; }
};

/// As many characters and things on the ground as the client can hold, a full bag, and a script that wants to see them all and
/// does nothing. There are no missiles: they would only slow the frame.
class FullWorld {
public:
    FullWorld() {
        m_rig.recording = false;
        m_rig.Plug<Screen>(g_pScreen);
        m_rig.EnterWorld();
        for (int i = 1; i < kMaxNpc - 1; i++) Meet(i);
        for (int i = 1; i < kMaxObject; i++) Drop(i);
        FillBag();

        m_settings.Fight.FightMode = 1;
        m_settings.Pick.PickAll = m_settings.Support.LogisticTrain = true;
        m_settings.RU.Support.AutoParty = m_settings.RU.Support.InviteNearby = true;
        // The counts are asserted in the first snapshot only; each later tick pays for a single
        // comparison.
        m_rig.folder.OpenPacks({ActingScript(R"(function Auto_OnTick(s)
            if s.snapshot_seq == 1 then assert(s.enemy_count == 16 and s.pickup_count == 12 and s.inventory.full) end
        end)")});
        m_backends.Start(AutoBackend::Script);
    }

    void Tick() {
        // True from the tick, or a script that no longer acts, stops the benchmark with the
        // script's error, for the time would not be that of an empty tick.
        if (m_backends.Tick(1) || !m_backends.ScriptActs()) throw std::logic_error(m_backends.Script().Error());
    }

    void Frame() {
        if (m_frame++ % kTurnEvery == 0) Turn();
        g_pCoreShell->Breathe();
    }

private:
    static constexpr uint32_t kFirstId = 20000;
    static constexpr int kTurnEvery = 16;

    // Scatters by remainder, so a number has the same place each time and Turn can find it again:
    // 13 gives x = 4750 + 1261 % 1200 = 4811 and y = 9850 + 4303 % 1800 = 10553.
    static MapPoint Home(int i) { return {4750 + i * 97 % 1200, 9850 + i * 331 % 1800}; }

    static void AddFiles(GameFolder& folder) {
        AddItemTables(folder);
        folder.AddLoose("settings/obj/objdata.txt", "Name\tId\tKind\nitem\t0\tItem\n");
    }

    void Meet(int i) {
        const ServerSays::Npc monster{.id = kFirstId + i, .x = Home(i).x, .y = Home(i).y};
        const ServerSays::Npc person{monster.id, monster.x, monster.y, 1, 3, 6};
        m_rig.Meet(i % 16 == 0   ? person
                   : i % 16 == 1 ? ServerSays::OtherPlayer(monster.id, "Bob", monster.x, monster.y)
                                 : monster);
    }

    void Drop(int i) {
        practice::Message thing(practice::GameAnswer::SyncObject, 40);
        m_rig.Receive(thing.Put(4, i).Put(8, 1).Put(12, Home(i).x).Put(16, Home(i).y).Text(35, "thing"));
        Object_[i].m_nLifeTime = INT32_MAX;
    }

    static void FillBag() {
        KItemList& items = ClientPlayer().m_ItemList;
        // Ends when no cell is free. Add has to fill the cell just found, or the search could
        // offer the same one for ever; hence the throw.
        while (const auto cell = items.Room(room_equiproom).FindRoom(1, 1)) {
            const int item = ItemSet.AddServerItem({}, TestItems::kElixir);
            ItemSet.SetID(item);
            Item[item].m_StackCount = 1;
            if (!items.Add(item, {pos_equiproom, cell->x, cell->y})) throw std::logic_error("the bag takes nothing");
        }
    }

    void Turn() {
        // Frame has already counted on: at its first call m_frame is 1 and side 0, at the 17th it
        // is 17 and side 100, then 0 again. So the walkers go to and fro.
        const int side = m_frame / kTurnEvery % 2 * 100;
        for (int index = NpcSet.GetNextIdx(0); index; index = NpcSet.GetNextIdx(index)) {
            const MapPoint home = Home(Npc[index].m_dwServerId - kFirstId);
            if (!Npc[index].IsPlayer()) Npc[index].SendSerCommand(NPCCMD::Walk, home.x + side, home.y);
        }
    }

    CoreRig m_rig{AddFiles};
    AutoSettings m_settings;
    Backends m_backends{m_settings};
    int m_frame = 0;
};

}  // namespace

static const Bench emptyTick("assistant: snapshot, its table and an empty tick / logic frame, both with full pools", 2,
                             [] {
                                 const auto world = std::make_shared<FullWorld>();
                                 return BenchPair{[=] { world->Tick(); }, [=] { world->Frame(); }};
                             });
