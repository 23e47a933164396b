#include "startup/role/NativePlaceScene.h"

#include "base/ClientState.h"
#include "base/text/Translate.h"
#include "engine/app/App.h"
#include "engine/text/Label.h"
#include "net/CGameClient.h"
#include "startup/LoginBackdrop.h"
#include "startup/Scenes.h"
#include "widgets/MenuVN.h"
#include "widgets/MessageBox.h"
#include "widgets/SprButton.h"

#include <algorithm>

using engine::MenuItem;

engine::Scene* NativePlaceScene() { return engine::Scene::create(KuiSelNativePlaceVN::create()); }

// --- What it shows ------------------------------------------------------------------------------------------------------

bool KuiSelNativePlaceVN::init() {
    if (!Layer::init()) return false;
    LoginBackdrop::AddBackground(this, "Login2", "loginbg-qelt.png");
    LoginBackdrop::AddDriftingLeaves(this);
    setTouch();

    m_frame = engine::Sprite::create(_getinidata.findinidata_one("\\ui\\selnative\\nativebox.spr", 0));
    if (!m_frame) return true;
    m_frame->setPosition(engine::screen().visible.center() + engine::Vec2{0, 10});
    add(m_frame, 1);
    AddButtons();
    AddRows();
    return true;
}

void KuiSelNativePlaceVN::AddButtons() {
    auto* const menu =
        MenuVN::create({SprButton("\\ui\\common\\btn_confirm_1.spr", [this](MenuItem&) { Confirm(); }),
                        SprButton("\\ui\\common\\btn_cancel_1.spr", [](MenuItem&) { ReturnToFront(); })});
    menu->alignRow(6);
    menu->setPosition(m_frame->contentSize().width / 2 + 205, 91);
    m_frame->add(menu, 2);
}

void KuiSelNativePlaceVN::AddRows() {
    constexpr float kGap = 8;
    const auto [width, height] = m_frame->contentSize();
    for (const auto& place : m_places) {
        auto* const row = engine::Sprite::create("ui/textbg.png");
        if (!row) break;
        const auto size = row->contentSize();
        row->setAnchor({0, 0});
        row->setPosition(width / 2 + 135, height - 70 - (size.height + kGap) * static_cast<float>(m_rows.size()));
        m_frame->add(row, 2, "place-" + std::to_string(place.id));
        m_rows.push_back(row);

        auto* const name = engine::Label::create(translate2(place.name), _language_FontPath, 14);
        name->setColor({255, 255, 0});
        name->setPosition(size.width / 2, size.height / 2);
        row->add(name);
    }
    if (m_places.empty()) return;
    m_picture = engine::Sprite::create(_getinidata.getpicPath(m_places[0].picture));
    if (!m_picture) return;
    m_picture->setAnchor({0, 0});
    m_picture->setPosition(8, 113);
    m_frame->add(m_picture, 2);
}

// --- Choosing -----------------------------------------------------------------------------------------------------------

void KuiSelNativePlaceVN::touchesBegan(std::span<const engine::Touch> touches) {
    for (const auto& touch : touches) {
        const auto row = std::ranges::find_if(m_rows, [&](auto* sprite) { return sprite->hit(touch.point); });
        if (row == m_rows.end()) {
            Select({});
        } else {
            Select(static_cast<size_t>(row - m_rows.begin()));
        }
    }
}

/// Nothing: a touch beside the rows.
void KuiSelNativePlaceVN::Select(std::optional<size_t> selected) {
    m_selected = selected;
    for (size_t i = 0; i < m_rows.size(); i++)
        m_rows[i]->setColor(i == selected ? engine::Color{0, 0, 255} : engine::Color{});
    if (selected && m_picture) m_picture->setTexture(_getinidata.getpicPath(m_places[*selected].picture));
}

void KuiSelNativePlaceVN::Confirm() {
    if (!g_pClient) return;
    if (!m_selected) {
        ShowMessageKey(this, "NativeError");
    } else if (*m_selected < m_places.size()) {
        nNativePlaceId = m_places[*m_selected].id;
        engine::app().show(RoleCreateScene());
    }
}
