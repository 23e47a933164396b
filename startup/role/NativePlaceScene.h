#pragma once

#include "engine/node/Layer.h"
#include "engine/node/Sprite.h"
#include "startup/role/NativePlaces.h"

#include <cstddef>
#include <optional>
#include <span>
#include <vector>

/// The player chooses the home town of a new character from a list, and sees a picture of it.
class KuiSelNativePlaceVN : public engine::Layer {
public:
    static KuiSelNativePlaceVN* create() { return engine::make<KuiSelNativePlaceVN>(); }
    bool init();
    void touchesBegan(std::span<const engine::Touch> touches) override;

private:
    void AddButtons();
    void AddRows();
    void Select(std::optional<size_t> row);
    void Confirm();

    const std::vector<NativePlaceEntry> m_places = LoadNativePlaces();
    engine::Sprite* m_frame = nullptr;
    std::vector<engine::Sprite*> m_rows;  ///< one a place
    engine::Sprite* m_picture = nullptr;
    std::optional<size_t> m_selected = 0;
};
