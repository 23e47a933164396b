/*
 * Times frames of the guild window with a long and a short member list. OpenGuild puts the
 * pictures into the game folder, enters the world and then opens the window; both sides share it,
 * so List() fills it anew before each turn.
 */
#include "tests/bench/Bench.h"
#include "tests/game/GameRig.h"
#include "ui/social/KuiTongInfoVN.h"

#include <memory>
#include <stdexcept>

using namespace std::chrono_literals;

namespace {

struct OpenGuild {
    OpenGuild() {
        rig.folder.AddLoose("ui/tong/bg.spr", TestSprite{.width = 756, .height = 550}.Bytes());
        AddPicture(rig.folder, "ui/textbg_1.png", 9, 9);
        rig.EnterWorld();
        rig.recording = false;
        rig.stage.setPainting(false);
        window = KuiTongInfoVN::create({});
        if (!window) throw std::runtime_error("the guild window does not open");
        rig.stage.show(window);
    }

    void List(int members) {
        const std::vector<KTongMemberItem> page(25, {.name = "Thanh Phong", .memberId = 1, .value = 80});
        // Members arrive in whole pages with the offset of their first row: 500 make 20 pages, at
        // 0, 25 and so on up to 475.
        for (int first = 0; first < members; first += page.size())
            window->UpdateMemberList(first, page, TongFigure::Member, TongWindow::kUnsorted);
        // Two frames pass untimed, so that the first ones after the change of list are not
        // measured.
        rig.stage.step(16ms, 2);
    }

    GameRig rig;
    KuiTongInfoVN* window = nullptr;
};

}  // namespace

static const Bench frame("windows: a frame of the guild window, 500 members / 25", 1.5, [] {
    const auto guild = std::make_shared<OpenGuild>();
    const auto frames = [=] { guild->rig.stage.step(16ms, 20); };
    return BenchPair{frames, frames, [=] { guild->List(500); }, [=] { guild->List(25); }};
});
