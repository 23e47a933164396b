// Walking and talking.

#include "core/feature/ZqExtensionFeatures.h"
#include "core/world/KSubWorld.h"
#include "sample/server/game/Realm.h"
#include "tests/flow/PlayRoad.h"

#include <algorithm>

using engine::Vec2;
using practice::Point;
using namespace sample::MapId;

namespace {

// From the village's arrival.
constexpr Point kBehindHouse{-150, 260}, kBesideHouse{-260, 420}, kBeforeHouse{-175, 460}, kNearShore{-520, -280};

// Splits one long visit into three walks that the test below calls in order. The offsets above are
// added to arrival, which is asked of the server, so they hold wherever the village's arrival
// lies.
class VillageRoad : public PlayRoad {
protected:
    void TalkToElderAndGuide();
    void WalkRoundHouse();
    void RunIntoShore();

    const Point arrival = server.PlaceOf(Village, "arrival");
};

}  // namespace

void VillageRoad::TalkToElderAndGuide() {
    // Waits for the question to exist before its text is read, and then for the given words.
    // Looking for words and not just for a question keeps the previous page from passing for the
    // next one.
    const auto isAsked = [&](std::string_view words) {
        return Until([&] { return stage.find("question") && stage.textOf("question").find(words) != words.npos; }, 5s);
    };
    // Answers are numbered from 0. The button is looked up at the tap, so the question must
    // already be open; isAsked is to be called first.
    const auto answer = [&](int number) {
        Tap(stage.find("answer_" + std::to_string(number))->worldBounds().center());
    };

    const KNpc& elder = *Known(IdOf(server, character, "elder"));
    Tap("talk");
    ASSERT_TRUE(isAsked("Lão là trưởng thôn"));
    Pass(0.2s);
    // The chat text is held in TCVN3 bytes, so the expected words are converted before they are
    // compared.
    EXPECT_EQ(elder.m_szChatText.bytes(), Tcvn3("Chào mừng đến Vân Khê!"));
    SavePicture("play-elder");
    answer(1);
    ASSERT_TRUE(isAsked("Ngưu Ma"));
    answer(1);

    TapCharacter(*Known(IdOf(server, character, "guide")));
    ASSERT_TRUE(isAsked("Đường đi nước bước"));
    answer(0);
    ASSERT_TRUE(isAsked("Lần đầu đến Vân Khê"));  // from here on it is the script
    answer(2);
    ASSERT_TRUE(isAsked("Đồng Cỏ ở ngay ngoài làng"));
    SavePicture("play-guide");
    answer(1);
    EXPECT_FALSE(stage.find("question"));
}

void VillageRoad::WalkRoundHouse() {
    // Whether the legs are in sight shows in what changes there when the character sits down.
    const auto showsLegs = [&](const std::string& picture) {
        // Reads a row of 13 pixels around the character, from x = -12 to 12 in steps of 2.
        // Comparing two such rows tells whether anything there has changed.
        const auto look = [&] {
            std::vector<engine::Color> row;
            for (float x = -12; x <= 12; x += 2) row.push_back(stage.pixel(OnScreen(Here(), 14) + Vec2{x, 0}));
            return row;
        };
        SavePicture(picture);
        // Taken before the tap on "sit", as it is the row that the sitting figure is compared
        // with.
        const auto standing = look();
        Tap("sit");
        Pass(1s);
        EXPECT_EQ(Own().m_nActionState, NpcActionState::Sit);
        Paint();
        return look() != standing;
    };
    // Northwards: on the wider display a tap below the feet lies outside the area in which taps walk.
    PutAt(Village, arrival + kBesideHouse);
    ASSERT_TRUE(WalksByTap(arrival + kBeforeHouse));
    EXPECT_TRUE(showsLegs("play-before-house"));
    // The way leads round the house by its side, from y = 460 over 420 and 300 to 260 below the
    // arrival, with x at -260 on the flank. Each leg must arrive, or the last picture would be
    // taken in the wrong place.
    for (const Point goal : {kBesideHouse, kBesideHouse + Point{0, -120}, kBehindHouse})
        ASSERT_TRUE(WalksByTap(arrival + goal));
    EXPECT_FALSE(showsLegs("play-behind-house"));
}

void VillageRoad::RunIntoShore() {
    PutAt(Village, arrival + kNearShore);
    const Point start = Here();
    HoldStick({-1, 0});
    // 80 frames of 50 ms make four seconds of running. The position is checked after each frame,
    // so a single step into blocked ground is caught even if the character slides off again.
    for (int frame = 0; frame < 80; frame++) {
        Pass(50ms);
        server.Do(character, [](practice::Realm&, practice::Player& player) {
            // On a slanting shore a part of a pixel decides.
            const Place& place = Own().m_Place;
            // The remainder is what the place holds beyond whole pixels; Here() gives the whole
            // ones and the fraction completes them for IsFree.
            const Point fraction{place.offsetX % kFinePerPixel, place.offsetY % kFinePerPixel};
            EXPECT_TRUE(player.map->IsFree(Here(), fraction)) << testing::PrintToString(Here());
            EXPECT_TRUE(IsWithin(player.at, Here(), 180));
        });
    }
    SavePicture("play-shore");
    stage.up();
    // With start.x = 1000 the character must end between 600 and 950: he has moved, but the shore
    // has held him up well before the 720 of a free run.
    EXPECT_LT(Here().x, start.x - 50);
    EXPECT_GT(Here().x, start.x - 400);  // a free run is 720 long
}

TEST_P(VillageRoad, EntersTalksAndWalks) {
    EXPECT_EQ(SubWorld.m_nMapId, Village);
    EXPECT_EQ(Own().m_cSex, IsWoman());
    EXPECT_EQ(ZqExtensionFeatures::FactionName(OwnNpcIndex()), Tcvn3("Vô Phái"));
    // Must come before the walks, as it compares with the untouched place of entry.
    EXPECT_EQ(Here(), arrival);
    // The calm is lifted for two seconds and is back before the talks begin.
    server.Calm(false);
    Pass(2s);
    server.Calm();
    SavePicture("play-village");
    EXPECT_TRUE(std::ranges::any_of(stage.sounds(), [](const auto& file) { return file.ends_with("village.mp3"); }));

    TalkToElderAndGuide();
    WalkRoundHouse();
    RunIntoShore();
    PutAt(Village, arrival + Point{0, 150});
}

INSTANTIATE_TEST_SUITE_P(As, VillageRoad, testing::Values(0, 1), PlayRoad::SexName);
