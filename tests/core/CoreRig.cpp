/*
 * Starts the core on a folder of small files and puts two objects behind its ports: one takes what
 * the core sends, the other the changes it raises. Server bytes are cut into messages and handed
 * to the shell one by one. What the core sends is noted in the client's form, translated, noted
 * again and passed to onWire. The engine's clock is held from the constructor to the destructor,
 * so that it moves only when Step, Wait or the test itself advances it.
 */
#include "tests/core/CoreRig.h"

#include "base/common/KTimer.h"
#include "base/text/CoreStrings.h"
#include "base/text/Literals.h"
#include "base/text/Translate.h"
#include "core/bridge/PendingState.h"
#include "core/changes/CoreDataChanged.h"
#include "core/item/ClientItemMove.h"
#include "core/ports/ServerPort.h"
#include "core/send/ShopBuy.h"
#include "core/shell/KCoreShell.h"
#include "core/world/KNpcSet.h"
#include "engine/app/Alert.h"
#include "net/BridgePort.h"
#include "net/PayloadReader.h"
#include "net/bridge/ClientTranslate.h"
#include "net/bridge/ServerTranslate.h"
#include "tests/Folders.h"
#include "tests/core/ItemTables.h"

struct CoreRig::Server : ServerPort {
    CoreRig* rig = nullptr;
    // One buffer serves all sends. onWire gets a reference to it, so a send from inside onWire
    // would overwrite the message being read.
    Bytes translated;

    bool Exists() const override { return rig->connected; }
    bool IsConnected() const override { return rig->connected; }
    bool IsUsingGameSession() const override { return rig->connected; }

    bool SendPackToServer(std::span<const uint8_t> message) override {
        if (!rig->connected) return false;
        if (rig->recording) rig->sent.emplace_back(message.begin(), message.end());
        bool dropped = false;
        // A message that the translation rejects or drops still counts as sent for the core: it is
        // in `sent`, but neither in `wire` nor heard by onWire.
        if (!TranslateClientPacket(message, 0, 0, translated, dropped) || dropped) return true;
        if (rig->recording) rig->wire.push_back(translated);
        if (rig->onWire) rig->onWire(translated);
        return true;
    }
};

struct CoreRig::Listener : IClientCallback {
    CoreRig* rig = nullptr;

    void CoreDataChanged(const CoreChange& change) override {
        if (rig->recording) rig->changes.push_back(change);
    }
};

static std::string SampleText(const std::string& name) {
    return std::string(engine::asText(engine::readFile(SourceFolder() + "/sample/world/texts/" + name)));
}

// Without these the start-up prepares no player. Level n asks for 100 n experience.
static void AddPlayerTables(GameFolder& folder) {
    std::string levels = "Level\tExp\n";
    for (int level = 1; level <= 200; level++)
        levels += std::to_string(level) + "\t" + std::to_string(100 * level) + "\n";
    folder.AddLoose("settings/npc/player/level_exp.txt", levels);
    folder.AddLoose("settings/npc/player/level_add.txt", "Series\n");
    folder.AddLoose("settings/npc/player/level_lead_exp.txt", "Level\tExp\tMembers\n1\t100\t3\n2\t300\t5\n3\t900\t7\n");
    folder.AddLoose("settings/npc/player/newplayerbaseattribute.ini", "[metal]\n");
    folder.AddLoose("settings/item/004/magicattrib_ge.txt", "Name\n");  // the meridians complain without it
}

static void AddLeastFiles(GameFolder& folder) {
    AddPlayerTables(folder);
    folder.AddLoose("update10/stringtable_core.txt", Tcvn3(SampleText("game/update10/stringtable_core.txt")));
    folder.AddPackaged("string_vn.xml", SampleText("packaged/string_vn.xml"));
    folder.AddLoose("settings/maplist.ini", "[List]\n1=town\n2=field\n");
    folder.AddLoose("settings/npcs.txt",
                    "Name\tKind\tCamp\tNpcResType\tClientOnly\tAIMode\tLifeParam1\n"
                    "goblin\t0\t5\tgoblin\t0\t1\t100\n"
                    "elder\t3\t6\telder\t0\t1\t100\n"
                    "crow\t4\t6\tcrow\t1\t11\t100\n"
                    "dog\t2\t0\tdog\t0\t1\t100\n");
    // For a = 100 and level 3 this gives 300, whatever the key and the series.
    folder.AddLoose("script/npclevelscript/npclevelscript.lua",
                    "function GetNpcKeyData(series, level, key, a, b, c) return a * level end");
}

// The order counts. The clock is held and alerts are recorded before the core starts, and the
// test's files come after the rig's own so that they can replace them. The server port is there
// when CoreGetShell runs; the listener is plugged in afterwards, so what the start raises is not
// written down.
CoreRig::CoreRig(const std::function<void(GameFolder&)>& addFiles) {
    engine::clock().hold();
    engine::alerts().clear();
    engine::alerts().setRecording(true);
    _clientlanguage = 2;
    // The table is global, so texts of an earlier rig in the same process would otherwise remain.
    strCoreInfo = {};

    AddLeastFiles(folder);
    AddItemTables(folder);
    if (addFiles) addFiles(folder);
    Plug<Server>(g_pServer).rig = this;
    g_pCoreShell = CoreGetShell();
    Plug<Listener>(l_pDataChangedNotifyFunc).rig = this;
}

CoreRig::~CoreRig() {
    // Backwards, because each entry restores the pointer that it found. If a port was plugged
    // twice, the first entry must run last to bring back the original. The plugged objects live on
    // until m_unplug itself is destroyed, after this body.
    for (auto unplug = m_unplug.rbegin(); unplug != m_unplug.rend(); ++unplug) (*unplug)();
    engine::alerts().setRecording(false);
    engine::alerts().clear();
    engine::clock().run();
}

void CoreRig::Receive(std::span<const uint8_t> payload) {
    ServerPayloadReader reader(payload);
    // A payload may hold several messages; an empty one marks the end.
    for (auto message = reader.Next(); !message.empty(); message = reader.Next())
        g_pCoreShell->NetMsgCallbackFunc(message);
}

void CoreRig::ReceiveRecords(std::span<const uint8_t> records) {
    PayloadReader reader(records);
    for (auto message = reader.Next(); !message.empty(); message = reader.Next())
        g_pCoreShell->NetMsgCallbackFunc(message);
}

int CoreRig::EnterWorld(const ServerSays::Own& own, const std::vector<ServerSays::LearnedSkill>& skills) {
    using namespace ServerSays;
    Receive(World(own.map, own.x, own.y, own.frame));
    // The sex travels as a negative number in the place of the character's kind: 0 becomes -1 and
    // 1 becomes -2.
    const int index = Meet({own.id, own.x, own.y, -1 - own.sex, 1, 0, own.series, own.level, own.name});
    Receive(OwnFigures(own));
    if (!skills.empty()) Receive(Skills(skills));
    Receive(Looks(own.id, own.fightStance));
    Receive(OwnPools(own.life, own.mana, own.stamina));
    Receive(Message(Answer::SyncEnd));
    Forget();
    return index;
}

int CoreRig::Meet(const ServerSays::Npc& npc) {
    Receive(ServerSays::Sight(npc));
    // Looked up only after the message has been handled, since the core chooses the index itself.
    return NpcSet.SearchID(npc.id);
}

void CoreRig::Step(int frames) {
    for (int frame = 0; frame < frames; frame++) {
        // 1/18 s rounded up to whole microseconds: 18 frames make 1,000,008, so they do not fall
        // short of a second. The clock moves before the polls and Breathe, which thus work in the
        // time of this frame.
        engine::clock().advance(std::chrono::microseconds(55556));
        IR_UpdateTime();
        PollClientShopBuyState();
        PollClientItemMoveState();
        ZqApplyLinuxPendingTaskValues();
        g_pBridge->Polled();
        g_pCoreShell->Breathe();
    }
}

// Runs neither the polls nor Breathe. What depends on them waits for the next Step and then finds
// the whole time gone at once.
void CoreRig::Wait(std::chrono::milliseconds time) {
    engine::clock().advance(time);
    IR_UpdateTime();
}

std::vector<int> CoreRig::ChangeNumbers() const {
    std::vector<int> numbers;
    for (const CoreChange& change : changes)
        numbers.push_back(std::visit([](const auto& each) -> int { return each.kNumber; }, change));
    return numbers;
}

std::vector<std::string> CoreRig::SystemMessages() const {
    std::vector<std::string> texts;
    for (const auto& change : Changes<CoreDataChangedId::SystemMessage>())
        texts.emplace_back(change.message.text.bytes());
    return texts;
}

std::vector<CoreRig::Bytes> CoreRig::Wire(uint8_t id) const {
    std::vector<Bytes> found;
    for (const Bytes& message : wire)
        if (message[0] == id) found.push_back(message);
    return found;
}

// Alerts that the engine has recorded stay; only the rig's own three lists are emptied.
void CoreRig::Forget() {
    sent.clear();
    wire.clear();
    changes.clear();
}
