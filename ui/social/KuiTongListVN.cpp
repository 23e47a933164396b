/*
 * Shows guild names as a column of rows to tap. Creating the window sends the request, and the
 * answer reaches UpdateMemberList through g_TongList, which names this window only while it is in
 * the scene. A tap passes the name to the callback given at creation and then closes the window.
 */
#include "ui/social/KuiTongListVN.h"

#include "core/player/KPlayer.h"
#include "engine/widget/Menu.h"
#include "ui/social/TongSummary.h"

using namespace engine;

static constexpr std::string_view kFrame = "\\ui\\tong\\tonglist\\bg.spr", kClose = "\\ui\\common\\btn_close_4_1.spr";
static constexpr WindowStyle kStyle{.offset = {-373, 0}};
static constexpr Size kRow{142, 46};
static constexpr Vec2 kFirstRow{1, 480};
static constexpr float kRowsApart = 47;

KuiTongListVN* KuiTongListVN::create(OnPick onPick) { return make<KuiTongListVN>(std::move(onPick)); }

bool KuiTongListVN::init(OnPick onPick) {
    if (!GameWindow::init(SprPicture(kFrame), kStyle)) return false;
    m_onPick = std::move(onPick);
    frame().add(m_rows = Menu::create(), 1, "guilds");
    if (MenuItem* const close = AddCloseButton(kClose, {})) {
        close->setName("close_list");
        close->setPosition({frameSize().width / 2, close->contentSize().height / 2 + 2});
    }
    ClientPlayer().m_Tong.ApplyTongBillboard();
    return true;
}

void KuiTongListVN::UpdateMemberList(std::span<const KTongMemberItem> guilds) {
    m_rows->removeChildren();
    for (int index = 0; const KTongMemberItem& guild : guilds) {
        // The row holds its own copy of the name, because the span is only a view of records owned
        // by the caller.
        MenuItem* const row = MenuItem::create(kRow, [this, name = guild.name](MenuItem&) {
            m_onPick(name);
            buttonCallBackFunc();
        });
        row->setAnchor({0, 0});
        // Rows run downwards from the first: index 2 stands at y = 480 - 94 = 386.
        row->setPosition(kFirstRow - Vec2{0, kRowsApart * index});
        row->add(CreateNameTextNode(guild.name, TextColor::kGreen, {kRow.width / 2, kRow.height / 2}, kRow.width));
        m_rows->add(row, 0, "guild_" + std::to_string(index++));
    }
}

void KuiTongListVN::onEnter() {
    GameWindow::onEnter();
    g_TongList = this;
}

void KuiTongListVN::onExit() {
    // Another list may have entered and registered itself before this one leaves; its registration
    // must survive.
    if (g_TongList == this) g_TongList = nullptr;
    GameWindow::onExit();
}
