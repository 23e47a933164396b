#include "tests/bench/Bench.h"
#include "tests/ui/chat/ChatRig.h"

#include <GLES2/gl2.h>
#include <memory>

namespace {

constexpr int kFull = 1000;
constexpr std::string_view kLine = "(:3) a line <c=red>with<c> emoticons that move (:3)(:3)";

struct Lists : ChatRig {
    Lists() {
        ActivateAll();
        recording = false;
    }

    void Say(int lines) {
        for (int i = 0; i < lines; i++) Hear(kWorld, "Bob", kLine);
    }

    /// So many lines in each list that takes any, as far as it keeps them. They come a few in a frame, as in play: thousands
    /// of rows that go at once leave the allocator a debt, which the measured work would pay.
    void Fill(int lines) {
        for (engine::ListView* const list : {&Tab(), &Tab(ChatListTag::Private), &ChatList()}) list->clear();
        pad().pages().Clear();
        Page(ChatWindowPage::Private).clear();
        stage.step();
        for (int left = lines; left > 0; left--) {
            Receive(practice::WhisperLine("Bob", kLine));
            if (left <= 50)
                for (const Channel channel : {kNear, kParty, kWorld, kFaction, kGuild, kCity})
                    Hear(channel, "Bob", kLine);
            if (left % 5 == 1) stage.step();
        }
        glFinish();
    }
};

}  // namespace

static const Bench frame("chat: a frame with full lists / with 20 lines", 1.2, [] {
    const auto chat = std::make_shared<Lists>();
    chat->stage.setPainting(false);
    const auto frames = [chat] { chat->stage.step(std::chrono::milliseconds(1), 50); };
    return BenchPair{frames, frames, [chat] { chat->Fill(kFull); },
                     [chat] {
                         chat->Fill(0);
                         chat->Say(20);
                         chat->stage.step();
                     }};
});

// Rows that give way are destroyed with the next frame, which therefore counts.
static const Bench arrival("chat: lines arrive at full lists / at empty lists", 1.5, [] {
    const auto chat = std::make_shared<Lists>();
    chat->stage.setPainting(false);
    const auto lines = [chat] {
        chat->Say(40);
        chat->stage.step();
    };
    return BenchPair{lines, lines, [chat] { chat->Fill(kFull); }, [chat] { chat->Fill(0); }};
});
