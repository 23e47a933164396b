#include "widgets/ComboDisplay.h"

#include "base/data/KIniFile.h"
#include "base/text/Literals.h"
#include "engine/node/Sprite.h"
#include "scene/draw/Kgetinidata.h"
#include "scene/text/ZqLinuxBitmapFont.h"

#include <algorithm>

using namespace engine;

constexpr Color kYellow{255, 255, 0};
constexpr float kDigitsLeft = 90;  // the caption lies before them

// The first frame, stretched; `oldName` lies in the folder of older data packs.
static Node* Picture(const std::string& path, const std::string& oldName, Size size) {
    constexpr size_t kLongestPath = 255;
    Texture* texture = !path.empty() && path.size() <= kLongestPath ? _getinidata.findinidata_one(path, 0) : nullptr;
    if (!texture) texture = _getinidata.findinidata_one("\\spr\\lientram\\" + oldName, 0);
    Sprite* const sprite = Sprite::create(texture);
    if (sprite) sprite->setContentSize(size);
    return sprite;
}

static void Put(Node& display, Node* part, Vec2 anchor, Vec2 position) {
    if (!part) return;
    part->setAnchor(anchor);
    part->setPosition(position);
    display.add(part);
}

static void AddBackground(Node& display, const KIniFile& layout) {
    const Size size = display.contentSize();
    const std::string path = layout.GetString("ComboBackground", "Image", "\\spr\\update\\lientram\\main.spr");
    if (Node* const picture = Picture(path, "main.spr", size)) return Put(display, picture, {0, 0}, {0, 0});
    Put(display, ZqLinuxBitmapFont::CreateLegacyByteTextNode(Tcvn3("Liên trảm"), 14, kYellow), {0, 0.5f},
        {0, size.height / 2});
}

static Node* Digit(const KIniFile& layout, const std::string& digit, Size size) {
    std::string path = layout.GetString("ComboNumber", digit + "_Image");
    if (path.empty()) path = layout.GetString("number" + digit, "Image", "\\spr\\update\\lientram\\" + digit + ".spr");
    Node* const picture = Picture(path, digit + ".spr", size);
    return picture ? picture : ZqLinuxBitmapFont::CreateLegacyByteTextNode(digit, 16, kYellow);
}

static void AddDigits(Node& display, const KIniFile& layout, const std::string& digits) {
    const Size whole = display.contentSize();
    const Size size{std::clamp<float>(layout.GetInteger("ComboNumber", "Width", 27), 10, 50),
                    std::clamp<float>(layout.GetInteger("ComboNumber", "Height", 31), 12, whole.height)};
    const float room = whole.width - kDigitsLeft, gaps = digits.size() - 1;
    const float step = gaps > 0 ? std::min((room - size.width) / gaps, size.width + 5) : 0;
    float x = kDigitsLeft + (room - step * gaps) / 2;
    for (const char digit : digits) {
        Put(display, Digit(layout, {digit}, size), {0.5f, 0.5f}, {x, whole.height / 2});
        x += step;
    }
}

Node* CreateComboDisplay(int count, const Rect& area) {
    KIniFile layout;
    layout.Load("\\ui\\ui3\\ComboHitDisplay.ini");
    const Size size{std::clamp<float>(layout.GetInteger("ComboBackground", "Width", 200), 120, 400),
                    std::clamp<float>(layout.GetInteger("ComboBackground", "Height", 90), 40, 180)};
    Node* const display = Node::create();
    display->setContentSize(size);
    AddBackground(*display, layout);
    AddDigits(*display, layout, std::to_string(count));

    const float scale = std::min(0.28f * area.size.width / size.width, 1.f);
    const float fromTop = std::min(0.25f * area.size.height, 110.f);
    display->setScale(scale);
    display->setPosition(area.right() - size.width * scale - 20, area.top() - fromTop - size.height * scale);
    return display;
}
