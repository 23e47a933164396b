#pragma once

#include "ui/common/GameWindow.h"
#include "ui/item/EquipBoxes.h"

#include <optional>

class KNpc;
struct KUiPlayerItem;

/// The sheet of another player: name, standing and what it wears, as they were when the server told of them. A touch on a piece
/// opens its tooltip; no touch gets past the window.
class KuiViewRoleStateVN : public GameWindow {
public:
    static KuiViewRoleStateVN* create(const KUiPlayerItem&, OnClose onClose);
    bool init(const KUiPlayerItem&, OnClose onClose);

    bool touchBegan(const engine::Touch&) override;

private:
    void AddPortrait();
    void UpdateBaseData(uint32_t playerId, const KNpc* character);
    void AddFigure(std::string_view name, engine::Vec2 place, int figure);

    std::optional<EquipBoxes> m_equipBoxes;
};
