#include "engine/test/Stage.h"

#include "engine/app/Alert.h"
#include "engine/app/Clock.h"
#include "engine/app/FrameLoop.h"
#include "engine/app/Platform.h"
#include "engine/draw/ImageFile.h"
#include "engine/draw/Texture.h"
#include "engine/input/TextInput.h"
#include "engine/io/Files.h"
#include "engine/io/Http.h"
#include "engine/sound/Sound.h"
#include "engine/text/Font.h"
#include "engine/widget/EditBox.h"
#include "engine/widget/Menu.h"
#include "engine/widget/Widget.h"

#include <GLES3/gl3.h>
#include <SDL.h>
#include <algorithm>
#include <cxxabi.h>
#include <filesystem>
#include <fstream>
#include <gtest/gtest.h>
#include <sstream>
#include <stdlib.h>
#include <thread>

namespace engine::test {

struct Stage::Machine {
    std::string storage;
    bool realTime = false;
    GLuint emptyTarget = 0;  // while no pixels are painted
    std::function<void()> afterFrame;
    std::vector<std::function<void(Input&)>> waiting;  // input for the next step
};

// --- Setting up -----------------------------------------------------------------------------------------------------------

static std::string freshFolder() {
    auto name = (std::filesystem::temp_directory_path() / "stage-XXXXXX").string();
    return std::string(mkdtemp(name.data())) + "/";
}

static Size windowPixels() {
    int width = 0, height = 0;
    if (frameLoop().window()) SDL_GL_GetDrawableSize(frameLoop().window(), &width, &height);
    return {float(width), float(height)};
}

static void openWindow(Size size) {
    FrameLoop& loop = frameLoop();
    if (windowPixels() == size) return;
    SDL_SetHintWithPriority(SDL_HINT_VIDEODRIVER, "offscreen", SDL_HINT_OVERRIDE);
    if (!loop.openWindow("stage", int(size.width), int(size.height))) throw std::runtime_error("no GL ES 2 context");
}

Stage::Stage() : m_machine(std::make_unique<Machine>()) {
    m_machine->storage = freshFolder();
    setFolders(m_machine->storage, m_machine->storage);
    initSound(true);
    recordSounds(true);
    engine::alerts().clear();
    engine::alerts().setRecording(true);
    fonts().setDefault("/usr/share/fonts/truetype/dejavu/DejaVuSans.ttf");
    seedRandom(1);
    clock().hold();
    setScreen(FrameLoop::kSize);
    frameLoop().frame([](Input&) {});  // time counts from here on
    frameLoop().frames = 0;
}

Stage::Stage(RealTimeTag) : Stage() {
    m_machine->realTime = true;
    clock().run();
}

Stage::~Stage() {
    frameLoop().end();
    setPainting(true);
    http().close();
    closeSound();
    textures().dropUnused();
    renderer().tone = {};
    platform = {};
    engine::alerts().setRecording(false);
    clock().run();
    std::error_code error;
    std::filesystem::remove_all(m_machine->storage, error);
}

void Stage::show(Scene* scene) {
    app().show(scene);
    frameLoop().changeScene();
}

void Stage::show(Node* node) { show(Scene::create(node)); }

void Stage::step(Seconds time, int frames) {
    for (int i = 0; i < frames; ++i) {
        if (m_machine->realTime)
            std::this_thread::sleep_for(time);
        else
            clock().advance(std::chrono::round<std::chrono::microseconds>(time));
        frameLoop().frame([this](Input& input) {
            for (const auto& event : std::exchange(m_machine->waiting, {})) event(input);
        });
        if (m_machine->afterFrame) m_machine->afterFrame();
    }
}

void Stage::holdTime(std::function<void()> afterFrame) {
    m_machine->realTime = false;
    m_machine->afterFrame = std::move(afterFrame);
    clock().hold();
}

bool Stage::until(const std::function<bool()>& condition, Seconds longest) {
    const auto end = clock().steady() + std::chrono::duration_cast<std::chrono::microseconds>(longest);
    while (!condition()) {
        if (clock().steady() >= end) return false;
        if (!m_machine->realTime) std::this_thread::sleep_for(1ms);  // other threads may have to do their part
        step();
    }
    return true;
}

// --- Input ----------------------------------------------------------------------------------------------------------------

void Stage::down(Vec2 point, int finger) {
    m_machine->waiting.push_back([=](Input& input) { input.touchBegan(finger, point); });
}
void Stage::move(Vec2 point, int finger) {
    m_machine->waiting.push_back([=](Input& input) { input.touchMoved(finger, point); });
}
void Stage::up(int finger) {
    m_machine->waiting.push_back([=](Input& input) { input.touchEnded(finger); });
}
void Stage::cancel(int finger) {
    m_machine->waiting.push_back([=](Input& input) { input.touchCancelled(finger); });
}

void Stage::drag(Vec2 from, Vec2 to, int steps) {
    down(from);
    for (int i = 1; i <= steps; ++i) move(from + (to - from) * (float(i) / float(steps)));
    up();
}

void Stage::wheel(Vec2 point, float notches) {
    m_machine->waiting.push_back([=](Input& input) { input.wheel({point, notches}); });
}

void Stage::key(Key key) {
    m_machine->waiting.push_back([=](Input& input) {
        input.key({key, true});
        input.key({key, false});
    });
}

static TextInput* openInput() {
    if (!textInput()) ADD_FAILURE() << "no edit box is open";
    return textInput();
}

void Stage::type(std::string_view text) {
    m_machine->waiting.push_back([text = std::string(text)](Input&) {
        if (auto* input = openInput()) input->type(text);
    });
}

void Stage::compose(std::string_view text) {
    m_machine->waiting.push_back([text = std::string(text)](Input&) {
        if (auto* input = openInput()) input->compose(text, int(text.size()));
    });
}

void Stage::setEdit(std::string_view name, std::string_view text) {
    auto* const box = dynamic_cast<EditBox*>(find(name));
    if (!box) {
        ADD_FAILURE() << "no edit box is called \"" << name << '"';
        return;
    }
    // As by hand, so that the box tells its listener.
    box->setText(text.empty() ? " " : "");
    if (text.empty())
        box->key({Key::Backspace});
    else
        box->type(text);
}

// --- The tree -------------------------------------------------------------------------------------------------------------

template <class Visit>
static void eachNode(Node& node, const Visit& visit) {
    visit(node);
    for (Node* child : node.children()) eachNode(*child, visit);
}

template <class Visit>
static void eachNode(const Visit& visit) {
    for (Node* root : {static_cast<Node*>(frameLoop().scene.get()), frameLoop().overlay()})
        if (root) eachNode(*root, visit);
}

template <class Matches>
static std::vector<Node*> allThat(const Matches& matches) {
    std::vector<Node*> found;
    eachNode([&](Node& node) {
        if (matches(node)) found.push_back(&node);
    });
    return found;
}

static Node* firstOf(const std::vector<Node*>& nodes) {
    const auto shown = std::ranges::find_if(nodes, &Node::isShown);
    return shown != nodes.end() ? *shown : nodes.empty() ? nullptr : nodes.front();
}

std::vector<Node*> Stage::findAll(std::string_view name) const {
    return allThat([name](const Node& node) { return node.name() == name; });
}
std::vector<Node*> Stage::findAll(int tag) const {
    return allThat([tag](const Node& node) { return node.tag() == tag; });
}
Node* Stage::find(std::string_view name) const { return firstOf(findAll(name)); }
Node* Stage::find(int tag) const { return firstOf(findAll(tag)); }

std::string Stage::textOf(std::string_view name) const {
    Node* const node = find(name);
    if (!node) {
        ADD_FAILURE() << "nothing is called \"" << name << '"';
        return {};
    }
    std::string text = node->shownText();
    eachNode(*node, [&text](const Node& inner) {
        if (text.empty() && inner.isShown()) text = inner.shownText();
    });
    return text;
}

bool Stage::shows(std::string_view text) const {
    return !allThat([text](const Node& node) {
                return node.isShown() && node.shownText().find(text) != std::string::npos;
            }).empty();
}

static std::string kindOf(const Node& node) {
    int status = 0;
    char* const name = abi::__cxa_demangle(typeid(node).name(), nullptr, nullptr, &status);
    std::string kind = name ? name : "?";
    free(name);
    return kind.substr(kind.rfind(':') + 1);
}

static std::string describe(const Node& node) {
    const Rect place = node.worldBounds();
    std::ostringstream line;
    line << kindOf(node) << " (" << place.left() << ' ' << place.bottom() << "  " << place.size.width << " x "
         << place.size.height << ')';
    if (!node.name().empty()) line << " \"" << node.name() << '"';
    if (node.tag() != -1) line << " #" << node.tag();
    if (const auto text = node.shownText(); !text.empty()) line << ": " << text;
    if (!node.isVisible()) line << " (hidden)";
    return line.str();
}

static void dumpBranch(const Node& node, int depth, std::string& out) {
    out += std::string(std::size_t(2 * depth), ' ') + describe(node) + '\n';
    for (const Node* child : node.children()) dumpBranch(*child, depth + 1, out);
}

std::string Stage::dump() const {
    std::string out;
    if (const Node* scene = frameLoop().scene) dumpBranch(*scene, 0, out);
    return out;
}

// --- Taps -----------------------------------------------------------------------------------------------------------------

Node* Stage::whoGets(Vec2 point) const { return frameLoop().input().whoGets(point); }

static Node* resolve(const Stage& stage, const Target& target) {
    if (const auto* name = std::get_if<std::string>(&target)) return stage.find(*name);
    if (const int* tag = std::get_if<int>(&target)) return stage.find(*tag);
    return const_cast<Node*>(std::get<const Node*>(target));
}

static bool isDisabled(const Node& node) {
    const auto* const widget = dynamic_cast<const Widget*>(&node);
    const auto* const item = dynamic_cast<const MenuItem*>(&node);
    return (widget && widget->hasTouch() && !widget->isEnabled()) || (item && !item->isEnabled());
}

/// A touch on `target` belongs to the target itself or to what it is a part of, such as the button around a picture.
static void expectTouch(const Node& target, const std::vector<Node*>& claimers) {
    if (claimers.empty()) return;
    const Node* expected = isDisabled(target) ? nullptr : &target;
    while (expected && !expected->takesTouches()) expected = expected->parent();
    if (std::ranges::find(claimers, expected) == claimers.end())
        ADD_FAILURE() << "a tap on " << describe(target) << "\nwent to " << describe(*claimers.front());
}

void Stage::tap(const Target& target) {
    if (const auto* point = std::get_if<Vec2>(&target)) {
        down(*point);
        return up();
    }
    const Ref<Node> node = resolve(*this, target);
    if (!node || !node->isShown()) {
        ADD_FAILURE() << "nothing to tap: the target is not shown\n" << dump();
        return;
    }
    const Vec2 point = node->worldBounds().center();
    m_machine->waiting.push_back([node, point](Input& input) {
        input.touchBegan(1, point);
        expectTouch(*node, input.claimers(1));
    });
    up();
}

// --- The machine around ---------------------------------------------------------------------------------------------------

std::vector<std::string> Stage::alerts() const {
    std::vector<std::string> texts;
    for (const auto& message : engine::alerts().recorded()) texts.push_back(message.text);
    return texts;
}

std::vector<std::string> Stage::sounds() const { return recordedSounds(); }
std::string Stage::storage() const { return m_machine->storage; }

void Stage::setScreen(Size size, Rect safe) {
    openWindow(size);
    frameLoop().setScreen(size, safe);
}

void Stage::setDisplay(Size pixels) {
    openWindow(pixels);
    frameLoop().setScreen({FrameLoop::kSize.width, FrameLoop::kSize.width * pixels.height / pixels.width});
}

/// Into a target without a picture the library refuses to draw, before it has done any work on the vertices.
void Stage::setPainting(bool paints) {
    GLuint& nowhere = m_machine->emptyTarget;
    glDeleteFramebuffers(1, &nowhere);
    nowhere = 0;
    if (!paints) glGenFramebuffers(1, &nowhere);
    glBindFramebuffer(GL_DRAW_FRAMEBUFFER, nowhere);
}

void Stage::setWall(std::chrono::system_clock::time_point time) { clock().setWall(time); }
void Stage::seed(unsigned n) { seedRandom(n); }

void Stage::savePicture(const std::string& file) const {
    Image image{int(windowPixels().width), int(windowPixels().height), {}};
    const auto row = std::size_t(image.width) * 4;
    image.rgba.resize(row * std::size_t(image.height));
    for (int y = 0; y < image.height; ++y)  // the top row comes first in a file
        glReadPixels(0, image.height - 1 - y, image.width, 1, GL_RGBA, GL_UNSIGNED_BYTE,
                     &image.rgba[row * std::size_t(y)]);
    const auto png = writePng(image, Packing::Fast);
    std::filesystem::create_directories(std::filesystem::absolute(file).parent_path());
    std::ofstream(file, std::ios::binary).write(reinterpret_cast<const char*>(png.data()), std::streamsize(png.size()));
}

Color Stage::pixel(Vec2 point) const {
    uint8_t rgba[4] = {};
    point = point * (windowPixels().width / screen().size.width);
    glReadPixels(int(point.x), int(point.y), 1, 1, GL_RGBA, GL_UNSIGNED_BYTE, rgba);
    return {rgba[0], rgba[1], rgba[2], rgba[3]};
}

const Renderer::Counters& Stage::counters() const { return renderer().counters(); }
std::size_t Stage::objects() const { return Object::alive(); }

}  // namespace engine::test
