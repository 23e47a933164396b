#pragma once

#include "engine/node/Layer.h"
#include "game/ports/SocialPort.h"

#include <cstdint>
#include <vector>

class CaptionLabel;
struct KUiPlayerItem;
namespace engine {
class Sprite;
}

/// The party beside the picture of the world: each member's portrait, name, life and mana. A touch opens the member's card.
class KuiTeamInfo : public engine::Layer, public TeamWindow {
public:
    static KuiTeamInfo* create_();
    bool init();

    void UpdateData(const KUiPlayerTeam*) override;
    void update(engine::Seconds) override;
    bool touchBegan(const engine::Touch&) override;

private:
    /// One row. Portrait and bars are null without their pictures.
    struct memberListData {
        engine::Sprite *background = nullptr, *portrait = nullptr, *life = nullptr, *mana = nullptr;
        CaptionLabel* name = nullptr;
        uint32_t id = 0;  ///< 0: the row is hidden

        void Show(const KUiPlayerItem& member);
        void setPicPersent() const;
    };

    void addDialogData();
    void PlacePanel();

    engine::Node* m_panel = nullptr;
    std::vector<memberListData> m_rows;
};
