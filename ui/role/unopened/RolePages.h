// Nothing calls these yet.

#pragma once

#include "base/data/KTabFile.h"
#include "game/ports/RolePort.h"
#include "ui/common/GameWindow.h"
#include "ui/common/Tabs.h"
#include "ui/item/EquipBoxes.h"
#include "ui/role/RoleFigures.h"

#include <array>
#include <optional>

namespace engine {
class EditBox;
}

/// The older character sheet, with a page for the figures and one for what is worn. With `allPages` the meridians and the
/// empty page of titles can be reached too.
class RolePages : public GameWindow, public RoleWindow {
public:
    static RolePages* create(OnClose onClose, bool allPages = false);
    bool init(OnClose onClose, bool allPages);

    void update(engine::Seconds) override;

    // On the page of the equipment a tap chooses a piece, and one that is dragged off the frame is taken off.
    bool touchBegan(const engine::Touch&) override;
    void touchMoved(const engine::Touch&) override;
    void touchEnded(const engine::Touch&) override;
    void touchCancelled(const engine::Touch&) override;

private:
    engine::Node* MakeAttributePage();
    engine::Node* MakeEquipmentPage();
    void ShowVip();

    void addCallBackFunc();
    std::optional<int> TakeChosen(engine::Node& button);

    Tabs m_tabs;
    RoleFigures m_figures;
    CaptionTable m_vipCaptions;
    KTabFile m_vipTable;
    std::optional<EquipBoxes> m_equipBoxes;
    std::optional<KUiItemdObject> m_chosen, m_gripped;

    // Its descendants.
    std::array<engine::EditBox*, 4> m_pointBoxes{};
    engine::Sprite *m_vipBar = nullptr, *m_ghost = nullptr;
};
