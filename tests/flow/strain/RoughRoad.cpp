/*
 * Steps the client frame by frame against the test's server, and leads it back to a known state
 * after random play. Waiting and pressing go through Frame, so the hang timer and the figures
 * cover them. Buttons are looked up by name in the current scene at each use, because play may
 * remove them at any time. Changes on the server are made in functions handed to server.Do, and
 * the client learns of them in later frames. After play, ReturnToWorld must come before
 * ExpectLivingHud, which uses g_GameWorld without asking whether it exists.
 */
#include "tests/flow/strain/RoughRoad.h"

#include "assistant/core/KAutoPlayCore.h"
#include "base/ClientState.h"
#include "core/world/KSubWorld.h"
#include "engine/widget/EditBox.h"
#include "game/KgameWorldVN.h"
#include "game/LoadingOverlay.h"
#include "game/skills/KuiMyMenu.h"
#include "game/skills/SkillButtons.h"
#include "game/windows/WindowRegistry.h"
#include "net/CGameClient.h"
#include "sample/server/game/Entering.h"
#include "sample/server/game/Realm.h"
#include "sample/server/game/Trade.h"
#include "sample/server/game/Wager.h"
#include "tests/flow/strain/WindowWays.h"

#include <csignal>
#include <ctime>
#include <sanitizer/common_interface_defs.h>
#include <sstream>
#include <sys/time.h>
#include <unistd.h>

using engine::Node;
using engine::Vec2;

// --- Hanging is measured in processor time, which a busy machine does not stretch ------------------------------------

static void ReportHang(int) {
    // This runs as a signal handler in the midst of whatever hangs, so it uses write, which is
    // allowed there, and not a stream, whose lock the interrupted code may hold.
    constexpr std::string_view kText = "a frame hangs\n";
    if (write(STDERR_FILENO, kText.data(), kText.size()) < 0) std::abort();
#if __has_feature(address_sanitizer)
    __sanitizer_print_stack_trace();
#endif
    std::abort();
}

// ITIMER_PROF counts the processor time of the whole process and raises SIGPROF at its end. No
// interval is set, so it fires once, and a time of zero switches it off.
static void AllowTime(std::chrono::seconds time) {
    const itimerval timer{.it_value{.tv_sec = time.count()}};
    setitimer(ITIMER_PROF, &timer, nullptr);
}

static engine::Seconds ProcessorTime() { return engine::Seconds(double(std::clock()) / CLOCKS_PER_SEC); }

void RoughRoad::SetUp() {
    // Must be in place before the first Frame, since an unhandled SIGPROF ends the process without
    // a word.
    std::signal(SIGPROF, ReportHang);
    chosenServer = GTEST_FLAG_GET(random_seed) % 2;
    server.GiveKits();
    PlayRoad::SetUp();
}

void RoughRoad::TearDown() {}  // what is asked for and complained of along such a road is anything

// --- Playing ---------------------------------------------------------------------------------------------------------

static const Node* FrontMost(const Node& node, const auto& fits) {
    // A hidden node hides its whole branch. Children are searched from last to first and before
    // their parent, so if a node and two of its children all fit, the last child is found.
    if (!node.isVisible()) return nullptr;
    for (const Node* const child : node.children() | std::views::reverse)
        if (const Node* const found = FrontMost(*child, fits)) return found;
    return fits(node.name()) ? &node : nullptr;
}

static const Node* FrontMostWith(const Node& branch, std::string_view word) {
    return FrontMost(branch, [word](const std::string& name) { return name.find(word) != name.npos; });
}

static const Node* Shown(std::string_view name) {
    return FrontMost(*engine::app().scene(), [name](const std::string& each) { return each == name; });
}

void RoughRoad::Frame() {
    constexpr int kPaintsEvery = 2000;
    if (beforeFrame) beforeFrame();
    const auto start = ProcessorTime();
    // The 20 seconds cover the step and the occasional picture, and are called off below so that
    // work between frames is not counted. The longest frame is taken before painting and leaves
    // the picture out.
    AllowTime(20s);
    stage.step(kFrame);
    m_longestFrame = std::max(m_longestFrame, ProcessorTime() - start);
    if (++m_frames % kPaintsEvery == 0) Paint();
    AllowTime(0s);

    const std::vector<Node*> windows = ShownWindows();
    // A frame with two windows counts once for each of their tags, so these figures may add up to
    // more than m_frames.
    for (const Node* const window : windows) m_framesByWindow[window->tag()]++;
    m_framesInWorld += IsInWorld();
    m_framesWithWindows += !windows.empty();
    m_framesWithAssistant += g_pAssistant->IsRunning();
}

void RoughRoad::Pass(engine::Seconds time) {
    // Rounds up to whole frames: 0.3 s takes three of 110 ms, which is 0.33 s.
    for (; time.count() > 0; time -= kFrame) Frame();
}

bool RoughRoad::Press(std::string_view name) {
    const Node* const node = Shown(name);
    if (!node) return false;
    // True means only that the node was shown: the tap goes to its centre, where something in
    // front may take it.
    stage.tap(node->worldBounds().center());
    Pass(2 * kFrame);
    return true;
}

void RoughRoad::Press(std::initializer_list<std::string_view> names) {
    for (const std::string_view name : names) Press(name);
}

void RoughRoad::Await(std::string_view name) {
    // Gives up silently after 25 frames, or 2.75 s, so the caller learns nothing of the outcome.
    for (int frame = 0; frame < 25 && !Shown(name); frame++) Frame();
}

void RoughRoad::Write(std::string_view box, std::string_view text) {
    // The cast yields null for a node of another type, and then nothing is written.
    if (dynamic_cast<engine::EditBox*>(stage.find(box))) stage.setEdit(box, text);
}

void RoughRoad::Have(const Order& order) {
    server.Do(character, [&](practice::Realm& realm, practice::Player& own) {
        // Without a link the order is dropped silently, so a caller must not count on its having
        // been done.
        if (own.link) order(realm, own);
    });
    Pass(2 * kFrame);
}

void RoughRoad::OpenAnyWindow() {
    const WindowWays::Way& way = chance.Of(WindowWays::kWays);
    if (!way.person.empty()) {
        GoTo(sample::MapId::Village, way.person);
        Pass(0.3s);
        const KNpc* const person = Known(IdOf(server, character, way.person));
        // The world is checked again because it may have gone during the frames just passed. The
        // steps below are pressed even if the person was not found.
        if (person && g_GameWorld) TapCharacter(*person);
        Pass(0.3s);
    }
    for (const WindowWays::Step& step : way.opening)
        if (const auto* const name = std::get_if<const char*>(&step)) Press(*name);
}

void RoughRoad::RunAssistant(bool runs) {
    KAutoPlayCore& assistant = KAutoPlayCore::getInstance();
    // Stopping comes first in both cases, so the settings are never changed under a running
    // assistant.
    assistant.StopAuto();
    if (!runs) return;
    AutoSettings& settings = assistant.Settings();
    settings.Fight.FightMode = 1;
    settings.Fight.RightHandSkill0 = sample::SkillId::Fireball;
    settings.Fight.SupportSkill0 = sample::SkillId::Shield;
    settings.Pick.PickAll = settings.Pick.RunToPick = settings.Recovery.LifeAuto = true;
    settings.Support.LogisticTrain = settings.Support.BuyHP = settings.Support.SellItem = true;
    assistant.StartAuto();
}

std::string RoughRoad::Outline() {
    SavePicture("rough-road-" + std::to_string(GTEST_FLAG_GET(random_seed)));
    std::istringstream tree(stage.dump());
    std::string outline;
    // Leaves out lines indented by six spaces or more, which keeps only the upper levels of the
    // tree.
    for (std::string line; std::getline(tree, line);)
        if (!line.starts_with("      ")) outline += line + "\n";
    return outline;
}

// --- Back to a known state -------------------------------------------------------------------------------------------

bool RoughRoad::IsInWorld() {
    // The order matters: the world and the own character are tested before they are used. The
    // loading overlay counts as not yet being in the world.
    return g_GameWorld && m_bIsPlayerInGame && g_pClient->IsUsingGameSession() && OwnNpc() && OwnNpc()->IsPlaced() &&
           !g_GameWorld->child(LoadingOverlay::kTag);
}

testing::AssertionResult RoughRoad::ReturnToWorld() {
    // Both ends must agree, for one may notice a lost connection before the other.
    const auto isLinked = [&] {
        if (!g_pClient->IsUsingGameSession()) return false;
        bool isKnown = false;
        server.Do(character, [&](practice::Realm&, practice::Player& own) { isKnown = own.link; });
        return isKnown;
    };
    for (engine::Seconds waited{}; g_GameWorld && !isLinked(); waited += kFrame) {
        if (waited > 60s) return testing::AssertionFailure() << "no reconnect in\n" << Outline();
        // Each turn lets time pass: Press passes two frames if it finds the button, and otherwise
        // Frame runs. The wait is counted as one frame per turn either way, so turns with a press
        // take longer than the limit suggests.
        if (!g_GameWorld->child(int(WorldWindowTag::MessageBox)) || !Press("relink")) Frame();
    }
    if (g_GameWorld) return testing::AssertionSuccess();
    // Reached only when the world is gone, which also ends the loop above; then the way leads
    // through the login.
    m_logins++;
    if (auto left = Reaches("btn_start"); !left) return left;
    return EnterAgain();
}

/// A dialog in the window goes first.
static const Node* ButtonThatCloses(const Node& window) {
    if (window.tag() == int(WorldWindowTag::Options) && FrontMostWith(window, "leave game"))
        return FrontMostWith(window, "back");
    // The order is one of preference, as the whole window is searched for one word before the next
    // is tried. "lose" fits both "close" and "Close".
    for (const char* const word : {"ott-leave", "ott-close", "ott-done", "cancel", "lose", "refuse", "return"})
        if (const Node* const button = FrontMostWith(window, word)) return button;
    return nullptr;
}

static void LeaveWager(practice::Realm& realm, practice::Player& own) {
    Wager(realm, own, practice::WagerAction::Leave);
}

/// By their own buttons. One that has none, or whose button is out of reach, is told that its button was pressed.
void RoughRoad::CloseWindows(bool byTaps) {
    constexpr int kTries = 6;
    constexpr Vec2 kCorner{1, 300};
    monkey.LetGo();
    Frame();
    for (int tries = 0, windows = 0; !ShownWindows().empty(); Frame()) {
        // The reference keeps the node alive after it has left the scene, so it can still be
        // compared and asked for its name below.
        const engine::Ref<Node> front = ShownWindows().back();
        ASSERT_LT(windows++, 100) << "a window does not go from\n" << Outline();
        if (windows == 50) byTaps = false;  // a tap that misses a covered button may open the next window
        if ((byTaps || front->name() == "wager") && ++tries <= kTries) {
            // Tries 1, 2, 4 and 5 aim at the button, 3 and 6 at the corner, and the seventh goes
            // to the branch of force. A window without a fitting button gets the corner each time.
            const Node* const button = tries % 3 == 0 ? nullptr : ButtonThatCloses(*front);
            stage.tap(button ? button->worldBounds().center() : kCorner);
            Frame();
        } else {
            if (byTaps) m_closedByForce[front->tag()]++;
            // A wager and a trade also exist on the server, so they are ended there too. Other
            // windows that outlast PressClose are taken out of the scene, but a wager stays for
            // another turn.
            if (front->name() == "wager") server.Do(character, LeaveWager);
            if (front->tag() == int(WorldWindowTag::PlayerTrade)) server.Do(character, practice::CallOffTrade);
            if (g_GameWorld) g_GameWorld->windows().PressClose(WorldWindowTag{front->tag()});
            if (std::ranges::count(ShownWindows(), front.get()) && front->name() != "wager") front->remove();
        }
        // The next window, or the same one after force, starts again with its full number of
        // tries.
        if (!std::ranges::count(ShownWindows(), front.get()) || tries > kTries) tries = 0;
    }
}

void RoughRoad::ExpectLivingHud() {
    using enum WorldWindowTag;
    server.Calm();
    Refit();
    Have([](practice::Realm& realm, practice::Player& own) {
        practice::Map& village = realm.MapOf(sample::MapId::Village);
        Travel(realm, own, village, village.Arrival());
    });
    ASSERT_NO_FATAL_FAILURE(CloseWindows(/*byTaps=*/true));

    // The minimap, the quick-use bar and the chat may have been dragged over a button.
    const auto isFree = [&](std::string_view button) {
        const Node* const taker = stage.whoGets(stage.find(button)->worldBounds().center());
        return !taker || taker == stage.find(button)->parent() || taker == g_GameWorld;
    };
    if (!stage.find("items")->isShown()) Press("expand");
    for (const auto& [button, window] : {std::pair{"items", Inventory}, {"team", Team}, {"cave", MoveToMap}}) {
        // A covered button is counted and passed over, not failed, since play may rightly have
        // moved something there.
        if (!isFree(button)) {
            m_coveredButtons++;
            continue;
        }
        Press(button);
        ASSERT_TRUE(g_GameWorld->windows().IsOpen(window)) << button << " is dead in\n" << Outline();
        // Closed at once, or it might cover the next button to be tried.
        g_GameWorld->windows().PressClose(window);
    }
    const bool ran = ClientPlayer().m_bRun;
    if (isFree("run") && Press("run")) {
        ASSERT_NE(ClientPlayer().m_bRun, ran) << Outline();
    }
    EXPECT_EQ(g_GameWorld->skills().menu().touchMode(), engine::TouchMode::OneByOne);

    const Point start = Here();
    HoldStick({1, 0});
    Pass(0.6s);
    stage.up();
    Pass(0.2s);
    // The start is the client's and the end is the server's, so this passes only if the movement
    // has reached the server.
    ASSERT_FALSE(IsWithin(server.PositionOf(character), start, 16)) << "the stick is dead in\n" << Outline();
}

void RoughRoad::PrintFigures() const {
    // Widened before multiplying, as 100 times a part above some 21 million would overflow an int.
    // The result is cut to whole percents, so 1999 of 2000 gives 99. At least one frame must have
    // run.
    const auto share = [&](int part) { return std::to_string(100 * int64_t{part} / m_frames) + " %"; };
    const auto print = [](const char* title, const auto& counts) {
        std::cout << title << ":";
        for (const auto& [what, count] : counts) std::cout << " " << what << " (" << count << ")";
        std::cout << "\n";
    };
    std::cout << m_frames << " frames: " << share(m_framesInWorld) << " in the world, " << share(m_framesWithWindows)
              << " with windows, " << share(m_framesWithAssistant) << " with the assistant; the longest took "
              << m_longestFrame.count() << " s of " << ProcessorTime().count() << "; " << m_logins << " new logins\n";
    print("gestures", monkey.gestures);
    print("frames by window tag", m_framesByWindow);
    print("aims by window tag", monkey.touchesByWindow);
    print("not closed by a tap", m_closedByForce);
    std::cout << monkey.Controls() << " different controls and pictures were aimed at; " << m_coveredButtons
              << " times a button of the HUD was covered" << std::endl;
}
