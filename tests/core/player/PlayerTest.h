#pragma once

#include "base/common/Formatter.h"
#include "base/text/CoreStrings.h"
#include "base/text/EncodedText.h"
#include "core/item/KItem.h"
#include "core/npc/KNpc.h"
#include "core/player/KPlayer.h"
#include "core/ports/AssistantPort.h"
#include "core/world/KObj.h"
#include "tests/core/CoreRig.h"

#include <gtest/gtest.h>
#include <map>

using Bytes = CoreRig::Bytes;
using Messages = std::vector<Bytes>;
using Lines = std::vector<std::string>;
using practice::Get;
using practice::Message;
using ServerSays::OtherPlayer;
namespace Answer = practice::GameAnswer;
namespace Request = practice::GameRequest;
namespace Change = CoreDataChangedId;

inline Bytes BytesOf(std::span<const uint8_t> message) { return {message.begin(), message.end()}; }

inline std::string Encoded(std::string_view markup) { return std::string(TEncodeText(markup).bytes()); }

/// A text of the core's table as a system message carries it. The table must have it.
template <class... Arguments>
std::string Line(std::string_view key, const Arguments&... arguments) {
    EXPECT_FALSE(strCoreInfo[key].empty()) << key;
    return Encoded(FormatText(strCoreInfo[key], arguments...));
}

struct TestAssistant : AssistantPort {
    bool on = false, running = false, walking = false, scriptAnswers = false;
    AssistantPartyOrders orders;

    bool IsSwitchedOn() const override { return on; }
    bool IsRunning() const override { return running; }
    bool IsWalking() const override { return walking; }
    void ResetWalk(bool) override { walking = false; }
    AssistantPartyOrders GetPartyOrders(std::string_view) const override { return orders; }
    bool QueueLuaTeamInvite(uint32_t, std::string_view) override { return scriptAnswers; }
};

/// Cells of the skill table by skill id and column title. "LvlData" cells are what the level script answers.
using SkillRows = std::map<int, std::map<std::string, std::string>>;

/// Ann, level 10 and of the metal series, with 20 of each attribute, stands in the middle of a region.
class PlayerTest : public testing::Test {
protected:
    static constexpr uint32_t kAnn = 10001, kBob = 10002, kCid = 10003;
    static constexpr int kSwordSkill = 1, kBowSkill = 2, kHandSkill = 53;

    /// All of the `skills` are learned, at level 1.
    explicit PlayerTest(const SkillRows& skills = {});

    MapPoint Beside(int dx, int dy = 0) const { return {home.x + dx, home.y + dy}; }
    int MeetPlayer(uint32_t id, const std::string& name, int dx = 60);
    int Drop(ObjKind kind, MapPoint point, int width = 1, int height = 1);  ///< the object's index
    int Give(KItem item, const ItemPos& place);                             ///< the item's index
    int Wield(EquipmentKind kind, int particular = 0, int minDamage = 10, int maxDamage = 20);
    void FillBag();
    /// Logic frames in which the server keeps all characters in sight.
    void Play(int frames);
    /// The same until the server gets this request; the frames that it took, or -1.
    int PlayUntil(practice::MessageKind request);

    CoreRig rig;
    TestAssistant& assistant = rig.Plug<TestAssistant>(g_pAssistant);
    KPlayer& player = ClientPlayer();
    KNpc& own;
    const MapPoint home = own.GetMpsPos();

private:
    uint32_t m_lastId = 5000;
};
