/*
 * Makes, moves, hides and removes the captions of ground objects and the floating numbers of
 * characters. The view's containers own the nodes; the arrays here hold only weak pointers by
 * index, so a drawing call first looks whether its node is still in the tree and makes a new one
 * if not. Drawing a caption marks it for the current frame, and EndFrame, which must follow the
 * painting, hides the unmarked ones. Numbers are shown or hidden by whether the overheads drew
 * their character.
 */
#include "scene/draw/WorldNodes.h"

#include "base/ClientState.h"
#include "base/text/Literals.h"
#include "base/text/Translate.h"
#include "core/npc/KNpc.h"
#include "core/world/KObj.h"
#include "core/world/KSubWorld.h"
#include "engine/app/App.h"
#include "engine/text/NumberLabel.h"
#include "scene/HudPort.h"
#include "scene/draw/NodeDrawing.h"
#include "scene/draw/Overheads.h"
#include "scene/draw/RepresentFrame.h"
#include "scene/draw/WorldView.h"
#include "scene/text/ZqLegacyBitmapText.h"
#include "scene/text/ZqLinuxBitmapFont.h"

#include <algorithm>
#include <optional>
#include <utility>

using namespace engine;

static constexpr std::string_view kNumberFont = "fonts/number_16_r.fnt";

/// Null for one that has left its container.
template <class T>
static T* InTree(const Weak<T>& node) {
    // A removed node may live on while something else holds it, so the parent is tested as well as
    // the pointer.
    return node && node->parent() ? node.get() : nullptr;
}

WorldNodes::WorldNodes(WorldView& view) : m_view(view) {}

// --- Captions ---

/// Money is counted in tens of thousands.
static std::string MoneyText(int amount) {
    constexpr int kUnit = 10000;
    if (amount < kUnit) return std::to_string(amount);
    // 9999 stays "9999", 20000 becomes "2 vạn" and 25000 becomes "2 vạn 5000".
    const std::string units = std::to_string(amount / kUnit) + Tcvn3(" vạn");
    return amount % kUnit == 0 ? units : units + " " + std::to_string(amount % kUnit);
}

// A node that holds one text label. It is shown again in every frame its object is drawn, so it
// remembers look and name and builds the label anew only when one of them changes.
class WorldNodes::Caption : public Node {
public:
    void Show(const KObj& object, std::string_view name, const ObjNameColor& color) {
        const bool money = object.m_Kind == ObjKind::Money;
        // Money is written two sizes smaller than a name, but not below 10: a _FontSize of 11
        // gives max(9, 10) = 10 for money and 11 for a name. Adding 0.5 before the cut to int
        // rounds to the nearest size.
        const Look look{money ? object.m_Item.money : 0,
                        std::max(int((money ? std::max(_FontSize - 2, 10.f) : _FontSize) + 0.5f), 1),
                        money ? Color{255, 255, 0} : Color{color.red, color.green, color.blue}};
        // An empty m_look equals no look, so the first call always builds the label.
        if (m_look == look && m_name == name) return;
        m_look = look;
        m_name = name;
        Rebuild();
    }

    bool drawn = false;  ///< in this frame

private:
    struct Look {
        int money, size;
        Color color;
        bool operator==(const Look&) const = default;
    };

    void Rebuild() {
        constexpr int kLabelTag = 2;
        // Without this the old text would stay under the new one.
        removeChild(kLabelTag);
        // Money with an amount of 0 falls through to the name, as other loot does.
        const std::string text = m_look->money > 0
                                     ? MoneyText(m_look->money)
                                     : ZqLegacyBitmapText::TextBytesForBitmap(
                                           translate2(m_name), ServerTextNormalize::ZqSourceEncoding::Utf8);
        Node* label = ZqLinuxBitmapFont::CreateLegacyByteTextNode(text, m_look->size, m_look->color);
        if (!label) return;
        label->setAnchor({0.5f, 0.5f});
        label->setPosition(0, 30);
        add(label, 1, kLabelTag);
    }

    std::optional<Look> m_look;
    std::string m_name;
};

void WorldNodes::DrawPrimitives_obj(int object, MapPoint point, std::string_view name, const ObjNameColor& color) {
    if (!IsObjectIndex(object)) return;
    Caption* caption = InTree(m_captions[object]);
    if (!caption) {
        m_captions[object] = caption = make<Caption>();
        // The container becomes the owner. The object's index is the tag by which ClearObjNode
        // finds the caption.
        m_view.container(WorldContainer::Objects).add(caption, 0, object);
    }
    // The -1 stands where DrawDamage passes a character, as a ground object belongs to none.
    caption->setPosition(m_view.represent().GetMobilePresentationScreenPosition(-1, point));
    caption->drawn = true;
    caption->Show(Object_[object], name, color);
}

void WorldNodes::ClearObjNode(int object, ObjNodeEnd end) {
    if (!IsObjectIndex(object)) return;
    // The flag is set by the first OutOfView, and later ones stop here while it stays set. Another
    // kind of end skips the flag and always removes.
    if (end == ObjNodeEnd::OutOfView && std::exchange(Object_[object].m_bNodeCleared, true)) return;
    m_view.container(WorldContainer::Objects).removeChild(object);
}

// --- Floating numbers ---

bool WorldNodes::HasNumberFont() {
    // The kept label holds the font in memory between numbers. If it can't be made, m_fontPause
    // decides when the next try may come.
    if (!m_fontKeeper && m_fontPause.IsOver()) m_fontKeeper = NumberLabel::create("", kNumberFont);
    return m_fontKeeper != nullptr;
}

// Each character has one parent node with a label for each used slot, so a new number replaces the
// text of its slot and leaves the others alone.
void WorldNodes::DrawDamage(int npc, int slot, int damage, MapPoint point, int height) {
    if (!IsNpcIndex(npc) || !HasNumberFont()) return;
    Node* numbers = InTree(m_numbers[npc]);
    if (!numbers) {
        m_numbers[npc] = numbers = Node::create();
        m_view.container(WorldContainer::LifeBars).add(numbers, 1, "blood_" + std::to_string(npc));
    }
    // Slot 0 has tag 1 and slot 4 has tag 5. RemoveDamage must use the same shift, and as the tag
    // is also the z order, a higher slot lies over a lower one.
    const int tag = slot + 1;
    auto* label = static_cast<NumberLabel*>(numbers->child(tag));
    if (!label) numbers->add(label = NumberLabel::create("", kNumberFont), tag, tag);
    label->setText(std::to_string(damage));
    label->setPosition(m_view.represent().GetMobilePresentationScreenPosition(npc, point) + Vec2{0, float(height)});
}

void WorldNodes::RemoveDamage(int npc, int slot) {
    Node* numbers = IsNpcIndex(npc) ? InTree(m_numbers[npc]) : nullptr;
    if (!numbers) return;
    // Removing the parent takes all labels with it; InTree then finds nothing, and the next
    // DrawDamage starts with a new parent.
    if (slot < 0)
        numbers->remove();
    else
        numbers->removeChild(slot + 1);
}

void WorldNodes::EndFrame() {
    // Reading and clearing the mark in one step means that a caption must be drawn again in the
    // next frame to stay visible.
    for (const auto& caption : m_captions)
        if (caption) caption->setVisible(std::exchange(caption->drawn, false));
    // Numbers carry no mark of their own, so the overheads must still know here who was drawn in
    // this frame.
    for (int npc = 1; npc < kMaxNpc; npc++)
        if (m_numbers[npc]) m_numbers[npc]->setVisible(m_view.overheads().WasDrawn(npc));
}

// --- Characters ---

void WorldNodes::ClearOtherNode(int npc, ObjNodeEnd end) {
    if (!IsNpcIndex(npc) || npc == OwnNpcIndex()) return;
    if (end == ObjNodeEnd::OutOfView && std::exchange(Npc[npc].m_bOverheadCleared, true)) return;
    m_view.overheads().Remove(npc);
    RemoveDamage(npc, -1);
}

void WorldNodes::setUiplayerPos(int npc, MapPoint point, int height) {
    if (npc != OwnNpcIndex()) return;
    const ViewPoint local = SubWorld.GetLocalPositionByMps(point, height);
    // View points count y down from the top, nodes count it up: with a height of 720, a local y of
    // 200 becomes 520. The root's transform then adds the zoom.
    const Vec2 feet{float(local.x), screen().visible.size.height - float(local.y)};
    g_pHud->SetPlayerScreenPoint(m_view.worldRootToScreenPoint(feet));
}

void WorldNodes::setBuWeiHide(int npc, bool visible) {
    constexpr int kPartTags[] = {1, 6, 8, 9, 10, 13, 14, 15, 17};
    if (!NodeDrawing::NpcNode(npc)) return;
    for (const int tag : kPartTags) NodeDrawing::_setBuWeiHide(npc, visible, tag);
}
