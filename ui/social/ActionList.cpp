#include "ui/social/ActionList.h"

#include "base/common/Formatter.h"
#include "ui/social/ActionMenuLayout.h"
#include "widgets/ZqActionButton.h"

#include <algorithm>
#include <cmath>

using namespace engine;

static constexpr float kSideReach = 12;

void ActionList::addInteractionAction(std::string_view caption, std::string_view icon, std::function<void()> action,
                                      Tone tone) {
    constexpr Color kDanger{255, 132, 105};
    auto* const entry = ZqActionButton::CreateUtf8(
        caption, [action = std::move(action)](MenuItem&) { action(); }, ActionMenuLayout::kEntry, false);
    if (!entry) return;
    entry->setIcon(FormatText("ui/interaction/icon_%s.png", icon));
    if (tone == Tone::Danger)
        for (Node* const skin : {entry->normal(), entry->pressedNode()}) skin->setColor(kDanger);
    entry->setEnabled(tone != Tone::Dimmed);
    entry->setPosition(ActionMenuLayout::MiddleOfEntry(count()));
    add(entry, 0, caption);
}

bool ActionList::Holds(Vec2 point) const {
    constexpr float kReach = 2;
    if (!isVisible() || children().empty()) return false;
    const Rect first = children().front()->worldBounds(), last = children().back()->worldBounds();
    const float right = children()[std::min(count() - 1, 1)]->worldBounds().right();
    return point.x >= first.left() - kSideReach && point.x <= right + kSideReach && point.y <= first.top() + kReach &&
           point.y >= last.bottom() - kReach;
}

MenuItem* ActionList::getMenuItemAtPoint(Vec2 point) const {
    if (!isVisible()) return nullptr;
    const float reach = 3 * parent()->scaleY();
    MenuItem* nearest = nullptr;
    float least = INFINITY;
    for (Node* const node : children()) {
        auto* const entry = static_cast<MenuItem*>(node);
        const Rect box = entry->worldBounds();
        const Vec2 off = point - box.center();
        const bool isNear =
            std::abs(off.x) <= box.size.width / 2 + kSideReach && std::abs(off.y) <= box.size.height / 2 + reach;
        if (const float distance = std::hypot(off.x, off.y); entry->isEnabled() && isNear && distance < least) {
            least = distance;
            nearest = entry;
        }
    }
    return nearest;
}
