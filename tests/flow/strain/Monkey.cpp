/*
 * Finds the windows over the game scene and plays on the screen like a random hand. Act first
 * moves the fingers that are still down, then draws one gesture: typing, a key, the wheel, or a
 * touch at a point from Aim. Aim mostly chooses a shown window, sometimes the HUD, the world or
 * any point; Gather walks the chosen branches, and AimAmong draws a control by weight. Touches are
 * remembered in m_touches, which lowers the weight of the same control later. Without a game world
 * only the fingers already down go on.
 */
#include "tests/flow/strain/Monkey.h"

#include "core/ports/MarketPort.h"
#include "core/world/KNpcSet.h"
#include "engine/app/FrameLoop.h"
#include "engine/input/TextInput.h"
#include "engine/widget/Menu.h"
#include "engine/widget/Widget.h"
#include "game/KgameWorldVN.h"
#include "game/windows/WindowKinds.h"
#include "game/windows/WindowRegistry.h"
#include "scene/draw/RepresentFrame.h"
#include "scene/draw/WorldView.h"
#include "tests/sample/BothSides.h"

#include <algorithm>

using engine::Key;
using engine::Node;
using engine::Vec2;

// Hidden nodes, HUD parts and aims drop out first. A window in the registry counts whatever its z,
// though PlayerFunctions must also be open; other nodes need the z of a window or the message
// box's tag.
static bool IsWindow(const Node& node) {
    using enum WorldWindowTag;
    constexpr WorldWindowTag kOfTheHud[] = {QuickUseBar, TaskTrace, TopControl,       NpcTargetInfo,
                                            FlyNewsA,    FlyNewsB,  MapLoadingOverlay};
    const WorldWindowTag tag{node.tag()};
    if (!node.isVisible() || std::ranges::count(kOfTheHud, tag) || node.name().starts_with("aim_")) return false;
    if (node.name() == "wager") return g_pMarket->IsWagerVisible();
    if (g_GameWorld->windows().Find(tag) == &node) return tag != PlayerFunctions || g_GameWorld->windows().IsOpen(tag);
    return node.z() >= kWindowZ || tag == MessageBox;
}

std::vector<Node*> ShownWindows() {
    std::vector<Node*> windows;
    if (!g_GameWorld) return windows;
    for (Node* const node : g_GameWorld->children())
        if (IsWindow(*node)) windows.push_back(node);
    // Siblings of the scene come after its children, since Aim takes the last entry as the
    // front-most.
    for (Node* const node : g_GameWorld->parent()->children())
        if (node != g_GameWorld && IsWindow(*node)) windows.push_back(node);
    return windows;
}

// --- Gestures --------------------------------------------------------------------------------------------------------

static constexpr int kTappingFinger = 1, kFirstHoldingFinger = 2;

static engine::Input& Screen() { return engine::frameLoop().input(); }

// Equal points make a plain tap without moves. From x 0 to 90 the finger passes 30, 60 and 90.
static void Flick(Vec2 from, Vec2 to) {
    constexpr int kSteps = 3;
    Screen().touchBegan(kTappingFinger, from);
    for (int step = 1; step <= kSteps && from != to; step++)
        Screen().touchMoved(kTappingFinger, from + (to - from) * (float(step) / kSteps));
    Screen().touchEnded(kTappingFinger);
}

void Monkey::Act() {
    m_acts++;
    MoveFingers();
    if (!g_GameWorld) return;
    // The draws run in order, so each gesture gets its share of what the earlier ones left, and it
    // is counted only when its draw succeeds.
    const auto does = [&](const char* gesture, size_t oneIn) { return m_chance.OneIn(oneIn) && ++gestures[gesture]; };
    const bool isHolding = std::ranges::any_of(m_fingers, &Finger::actsLeft);
    if (engine::textInput() && does("typing", 2)) return Write();
    if (does("key", 16)) return PressKey();

    const Vec2 point = Aim();
    const auto nearby = [&] { return point + Vec2{m_chance.Between(-90, 90), m_chance.Between(-90, 90)}; };
    if (does("wheel", 40)) return Screen().wheel({point, m_chance.Between(-6, 6)});
    if (does("flick", 16)) return Flick(point, m_chance.OneIn(2) ? Aim() : nearby());
    if (does(isHolding ? "drag by a second finger" : "drag", 16))
        return Hold(point, m_chance.OneIn(2) ? Aim() : nearby(), 2 + m_chance.Below(8));
    if (does(isHolding ? "hold by a second finger" : "hold", 40)) return Hold(point, point, 2 + m_chance.Below(60));
    if (does("double tap", 16))
        Flick(point, point);
    else
        gestures[isHolding ? "tap by a second finger" : "tap"]++;
    Flick(point, point);
}

// Takes the finger with the fewest acts left, which is a free one if there is any: with 5, 0 and 7
// left it is the second, whose id is 3.
void Monkey::Hold(Vec2 from, Vec2 to, int acts) {
    const size_t finger = std::ranges::min_element(m_fingers, {}, &Finger::actsLeft) - m_fingers.begin();
    m_fingers[finger] = {from, to, acts};
    Screen().touchBegan(kFirstHoldingFinger + finger, from);
}

void Monkey::MoveFingers() {
    for (int id = kFirstHoldingFinger; auto& [at, goal, actsLeft] : m_fingers) {
        // Dividing by the acts left gives even steps: 90 points in three acts are 30, then half of
        // 60, then all of 30. The countdown must come after this, or the last step would divide by
        // zero.
        if (actsLeft > 0 && at != goal) Screen().touchMoved(id, at = at + (goal - at) * (1.f / actsLeft));
        if (actsLeft > 0 && --actsLeft == 0) m_chance.OneIn(10) ? Screen().touchCancelled(id) : Screen().touchEnded(id);
        id++;
    }
}

void Monkey::LetGo() {
    for (int id = kFirstHoldingFinger; Finger & finger : m_fingers) {
        finger = {};
        Screen().touchEnded(id++);
    }
}

void Monkey::Write() {
    // clang-format off
    static constexpr std::string_view kTexts[] = {
        "1", "1", "2", "3", "5", "12", "0", "99", "1234", "50000", "2147483647", "4294967296", "99999999999999999999", "-1", " ",
        "Long Môn", "Lâm Phong", "/Lâm Phong : chào", "/", "&", "ddaau", "Đường xa vạn dặm, núi cao sông sâu, ai về nhắn hộ",
        "<color=red>", "<item=", "<enter>", "%s%n", "..\\..\\x", "|", "=[a];", "漢字", "😀", "e\u0302\u0301", "\n",
    };
    // clang-format on
    const std::string_view text = m_chance.Of(kTexts);
    engine::TextInput& box = *engine::textInput();
    if (m_chance.OneIn(12)) return box.compose(text, m_chance.Below(text.size() + 1));
    if (m_chance.OneIn(2))
        for (const bool down : {true, false}) box.key({.key = Key::A, .down = down, .control = true});
    // The box is looked up again before each repeat, since typed text can close it.
    for (int times = m_chance.OneIn(20) ? 30 : 1; times > 0 && engine::textInput(); times--)
        engine::textInput()->type(text);
}

void Monkey::PressKey() {
    const Key key{uint8_t(m_chance.Below(1 + int(m_chance.OneIn(2) ? Key::Space : Key::F12)))};
    const bool control = m_chance.OneIn(4), shift = m_chance.OneIn(4);
    for (const bool down : {true, false}) Screen().key({key, down, control, shift});
}

// --- Aiming ----------------------------------------------------------------------------------------------------------

void Monkey::KeepToWindows() {
    const std::vector<Node*> windows = ShownWindows();
    m_favourites.assign(windows.begin(), windows.end());
}

Vec2 Monkey::Aim() {
    const std::vector<Node*> windows = ShownWindows();
    const auto isShown = [&](const engine::Weak<Node>& window) { return std::ranges::count(windows, window.get()); };
    // While all favourites are shown, leaving the windows becomes eight times rarer: one in 80
    // instead of one in 10. The test for an empty list is needed, as all_of is true for one.
    const int focus = !m_favourites.empty() && std::ranges::all_of(m_favourites, isShown) ? 8 : 1;
    if (m_chance.OneIn(25 * focus)) return Anywhere();
    if (!windows.empty() && !m_chance.OneIn(10 * focus)) {
        Node* const window = m_chance.OneIn(2) ? windows.back() : m_chance.Of(windows);
        touchesByWindow[window->tag()]++;
        return AimAmong({window});
    }
    if (m_chance.OneIn(4)) return InTheWorld();
    std::vector<Node*> hud;
    for (Node* const node : g_GameWorld->children())
        if (node != &g_GameWorld->view() && !std::ranges::count(windows, node)) hud.push_back(node);
    return AimAmong(hud);
}

Vec2 Monkey::Anywhere() {
    const engine::Size screen = engine::screen().size;
    return {m_chance.Between(0, screen.width), m_chance.Between(0, screen.height)};
}

Vec2 Monkey::InTheWorld() {
    constexpr Vec2 kChest{0, 30};
    WorldView& view = g_GameWorld->view();
    // This first point makes sure that there is something to draw from when no figure is on the
    // screen.
    std::vector<Vec2> points{Anywhere()};
    for (int index = NpcSet.GetNextIdx(0); index; index = NpcSet.GetNextIdx(index)) {
        const auto [x, y] = PointOf(Npc[index]);
        const Vec2 feet = view.represent().GetMobilePresentationScreenPosition(-1, {x, y});
        const Vec2 point = view.worldRootToScreenPoint(feet + kChest);
        if (engine::screen().visible.contains(point)) points.push_back(point);
    }
    return m_chance.Of(points);
}

// The names are tested first, so a close button gets 0.1 even if it is a menu item. An enabled
// item has 4000 times the appeal of "leave game", which would end the play.
static float AppealOf(const Node& node) {
    const std::string& name = node.name();
    if (name == "leave game" || name == "offline" || name == "outgame") return 0.002f;
    if (name.find("close") != name.npos || name.find("cancel") != name.npos) return 0.1f;
    if (name.starts_with("item_")) return 3;
    if (const auto* const item = dynamic_cast<const engine::MenuItem*>(&node)) return item->isEnabled() ? 8 : 1;
    if (dynamic_cast<const engine::Widget*>(&node) && node.takesTouches()) return 8;
    return node.takesTouches() ? 2 : name.empty() ? 0.02f : 0.3f;
}

void Monkey::Gather(Node& node, size_t around, std::vector<Target>& targets) {
    constexpr int kNewFor = 4;  // acts
    if (!node.isVisible()) return;
    // Digits are left out of the key, so item_12 and item_57 under the same parent share one count
    // of touches.
    size_t key = around;
    for (const char letter : node.name())
        if (letter < '0' || letter > '9') key = key * 131 + letter;
    const engine::Rect place = node.worldBounds();
    if (place.size.width > 0 && engine::screen().visible.contains(place.center()) && node.insideClips(place.center())) {
        const auto touched = m_touches.find(key);
        // This is 1 if untouched, about 1.7 after one touch, 4 after fourteen and 6 from 34 on. A
        // new, untouched and enabled item thus weighs 96, an old one touched 34 times about 1.3.
        const float boredom = touched == m_touches.end() ? 1 : std::min(std::sqrt(2.f + touched->second), 6.f);
        const bool isNew = m_acts - m_firstSeen.try_emplace(&node, m_acts).first->second < kNewFor;
        targets.push_back({&node, key, AppealOf(node) * (isNew ? 12 : 1) / boredom});
    }
    for (Node* const child : node.shownChildren()) Gather(*child, key, targets);
}

Vec2 Monkey::AimAmong(const std::vector<Node*>& branches) {
    constexpr size_t kMostRemembered = 50'000;
    if (m_firstSeen.size() > kMostRemembered) m_firstSeen.clear();
    std::vector<Target> targets;
    for (Node* const branch : branches) Gather(*branch, branch->tag(), targets);

    float sum = 0;
    // The weights become running sums: 8, 2 and 0.3 turn into 8, 10 and 10.3, and a draw of 9
    // finds the second. The cap at sum keeps a rounded draw from running past the last target.
    for (Target& target : targets) target.weight = sum += target.weight;
    if (targets.empty()) return Anywhere();
    const Target& target =
        *std::ranges::lower_bound(targets, std::min(m_chance.Between(0, sum), sum), {}, &Target::weight);
    m_touches[target.key]++;
    const engine::Rect place = target.node->worldBounds();
    // A third of the touches may miss: on a control 200 wide they land up to 110 from its centre,
    // 10 past the edge. The others stay within 20.
    const float spread = m_chance.OneIn(3) ? 0.55f : 0.1f;
    return place.center() + Vec2{place.size.width * m_chance.Between(-spread, spread),
                                 place.size.height * m_chance.Between(-spread, spread)};
}
