// The running game under touches, drags, keys and second fingers that mean nothing.

#include "game/KgameWorldVN.h"
#include "sample/server/game/Realm.h"
#include "sample/server/game/Stalls.h"
#include "tests/flow/strain/Length.h"
#include "tests/flow/strain/RoughRoad.h"

#include <sstream>

namespace {

class RandomHand : public RoughRoad {
protected:
    void Play(int gestures) {
        const int inAFrame = chance.Of(std::array{3, 8, 12, 20});
        for (; gestures > 0 && g_GameWorld; gestures--, done++) {
            monkey.Act();
            if (chance.OneIn(inAFrame)) Frame();
        }
    }

    /// Nothing is told anew here: what differs has come about by play.
    void ExpectSameItems() {
        std::string found;
        for (int look = 0; look == 0 || (!found.empty() && look < 20); look++) {  // an answer may be on its way
            Pass(0.3s);
            found.clear();
            std::istringstream lines(Differences());
            for (std::string line; std::getline(lines, line);)
                for (const char* const word : {"item", "money", "coins"})
                    if (line.find(word) != line.npos) found += line + "\n";
        }
        ASSERT_EQ(found, "") << Outline();
    }

    void Round(const Occasion& occasion) {
        SCOPED_TRACE(testing::Message() << occasion.name << ", after " << done);
        server.Calm(chance.OneIn(2));
        for (int visit = 0; visit < 3 && g_GameWorld; visit++) {
            if (visit < 2) occasion.begin(*this);
            if (visit < 2 && chance.OneIn(4)) occasion.finish(*this);
            if (visit == 2) OpenAnyWindow();
            if (visit < 2) monkey.KeepToWindows();
            Play(BriefOrLong(150, 300));
            if (visit == 0 || chance.OneIn(2)) CloseWindows(/*byTaps=*/true);
        }
        monkey.LetGo();
        Pass(2 * kFrame);
        ASSERT_TRUE(ReturnToWorld());
        RunAssistant(false);
        server.Calm();
        ASSERT_NO_FATAL_FAILURE(CloseWindows(/*byTaps=*/true));
        ASSERT_TRUE(ReturnToWorld());
        ASSERT_NO_FATAL_FAILURE(ExpectSameItems());
        Have([](practice::Realm& realm, practice::Player& own) { CloseStall(realm, own); });  // it holds its keeper
        ASSERT_NO_FATAL_FAILURE(ExpectLivingHud());
    }

    int done = 0;
};
INSTANTIATE_TEST_SUITE_P(, RandomHand, testing::Values(0), PlayRoad::SexName);

}  // namespace

TEST_P(RandomHand, LeavesALivingHudAndTheSameItemsOnBothSides) {
    Refit();
    for (size_t round = chance.Below(Occasions().size()); done < BriefOrLong(1350, 100'000) && !HasFailure(); round++)
        Round(Occasions()[round * 5 % Occasions().size()]);
    std::cout << done << " gestures\n";
    PrintFigures();
    auto complaints = server.TakeNotes().failedChecks;
    complaints.erase("95: content");  // an answer names no question, and may cross the next one on its way
    EXPECT_EQ(complaints, (std::map<std::string, int>()));
}
