/*
 * Lifts the window that holds a tooltip, then polls through a timer until the dialog is closed and
 * puts the window back at its old z and its old place among siblings of equal z.
 */
#include "ui/item/TooltipInFront.h"

#include "game/KgameWorldVN.h"
#include "game/windows/WindowKinds.h"
#include "ui/common/GameWindow.h"
#include "ui/item/KuiItemdescVN.h"

#include <algorithm>
#include <vector>

using namespace engine;

static constexpr std::string_view kTimer = "tooltip in front";

namespace {

/// Where a node stands among the children of its parent.
class Rank {
public:
    explicit Rank(Node& node) : m_z(node.z()) {
        for (Node* const each : node.parent()->children()) {
            if (each == &node) break;
            m_behind.emplace_back(each);
        }
    }

    void Return(Node& node) const {
        node.setZ(m_z);
        // Walks a copy, because setZ may reorder the children.
        const auto siblings = node.parent()->children();
        for (Node* const each : std::vector(siblings.begin(), siblings.end())) {
            if (each == &node || each->z() != m_z || std::ranges::count(m_behind, each, &Weak<Node>::get)) continue;
            each->setZ(m_z - 1);  // else it would stay where it is
            each->setZ(m_z);
        }
    }

private:
    int m_z;
    std::vector<Weak<Node>> m_behind;
};

}  // namespace

void KeepTooltipInFront(Node& tooltip) {
    auto* const window = dynamic_cast<GameWindow*>(tooltip.parent());
    // A window already lifted is left alone, so its raised z is not recorded as the one to return
    // to.
    if (!window || window->parent() != g_GameWorld || window->z() >= kTooltipWindowZ) return;
    // Must be taken before setZ changes what it records.
    const Rank rank(*window);
    window->setZ(kTooltipWindowZ);
    window->every(kTimer, {}, [window, rank](Seconds) {
        if (window->IsDialogOpen(kItemTooltipTag)) return;
        rank.Return(*window);
        window->cancel(kTimer);
    });
}
