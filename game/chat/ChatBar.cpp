#include "game/chat/ChatBar.h"

#include "base/ClientState.h"
#include "base/common/Formatter.h"
#include "base/text/CoreStrings.h"
#include "base/text/Translate.h"
#include "engine/app/App.h"
#include "engine/node/Layer.h"
#include "engine/node/Sprite.h"
#include "engine/widget/EditBox.h"
#include "game/ButtonClick.h"
#include "game/chat/ChatBoxes.h"
#include "game/chat/ChatPanel.h"
#include "game/chat/ItemLink.h"
#include "game/input/HRocker.h"
#include "scene/draw/Kgetinidata.h"
#include "widgets/MenuVN.h"

#include <algorithm>

using namespace engine;

namespace {

// clang-format off
/// The list behind the channel button, from its top.
constexpr struct ChannelRow {
    std::string_view title, caption;
    Color color;
} kChannelRows[] = {
    {"CH_NEARBY",  "Người chơi phụ cận", {235, 235, 235}},
    {"CH_WORLD",   "Tần số thế giới",    {195, 255, 80}},
    {"CH_FACTION", "Tần số môn phái",    {40, 255, 110}},
    {"CH_CITY",    "Tần số thành thị",   {150, 255, 235}},
};
// clang-format on

constexpr Size kInputSize{213, 22}, kRowSize{170, 24};
constexpr Rect kControls{{38, 10}, {ChatBar::kSize.width - 38, 46}};  ///< no drag begins here
constexpr int kPanelTag = 1, kFieldTag = 3;

/// Its sign is part of the bar's picture: it only lights up under the finger.
MenuItem* MakeClearButton(std::string_view name, Size size, Color pressed, MenuItem::Callback callback) {
    auto* const button =
        MenuItem::create(MakeClearBox(size), ColorLayer::create(pressed, size), nullptr, std::move(callback));
    button->setName(name);
    return button;
}

void AddAt(Node& parent, Node* child, Vec2 place, Vec2 anchor = {0.5f, 0.5f}) {
    child->setAnchor(anchor);
    child->setPosition(place);
    parent.add(child, 1);
}

void FillChannelRow(MenuItem& item, const ChannelRow& row) {
    if (Sprite* const icon = Sprite::create(ChannelPicture(row.title, 0))) {
        icon->setScale(0.75f);
        AddAt(item, icon, {13, 12});
    }
    constexpr float kUpToBadge = 118;
    Node* const caption = MakeChatLabel(row.caption, 14, row.color, true);
    if (const float width = caption->contentSize().width; width > kUpToBadge) caption->setScale(kUpToBadge / width, 1);
    AddAt(item, caption, {28, 12}, {0, 0.5f});
    auto* const badge = ColorLayer::create({100, 150, 40, 210}, {20, 21});
    AddAt(*badge, MakeChatLabel("mở", 14, {}, true), {10, 10.5f});
    AddAt(item, badge, {158, 12});
}

}  // namespace

// --- Building it -----------------------------------------------------------------------------------------------------

ChatBar::ChatBar(ChatPanel& chat, Node& holder) : m_chat(chat), m_holder(holder), m_panel(MakeClearBox(kSize)) {
    const Rect& visible = screen().visible;
    m_panel->setName("chat bar");
    m_panel->setPosition(visible.left() + (visible.size.width - kSize.width) / 2, 0);
    m_panel->setTouchListener({.began = [this](const Touch& touch) { return onMainChatInputMoveBegan(touch); },
                               .moved = [this](const Touch& touch) { onMainChatInputMoveMoved(touch); },
                               .swallow = false});
    holder.add(m_panel, 6, kPanelTag);

    Texture* picture = _getinidata.findinidata_one("\\spr\\main_chat\\main_chatbox.spr", 0);
    if (!picture) picture = _getinidata.findinidata_one("\\ui\\chatlist\\chatbox.spr", 0);
    if (auto* const background = Sprite::create(picture)) {
        background->setContentSize(kSize);
        background->setAnchor({0, 0});
        m_panel->add(background);
    }
    AddInput();
    AddButtons();
}

void ChatBar::AddInput() {
    constexpr uint8_t kWhileTyping = 200;
    m_input = EditBox::create(kInputSize);
    m_input->setFont(kTypingFont, 12);
    m_input->setPlaceholderFont(kTypingFont, 12, {166, 166, 166});
    m_input->setPlaceholder(translate(strCoreInfo["G_TEXT_INPUT_MSG"]));
    m_input->setMaxLength(256);
    m_input->setPosition(201, 24);
    m_panel->add(m_input, 3, "chat input");

    auto* const field = ColorLayer::create({0, 0, 0, 0}, kInputSize);
    m_input->add(field, -1, kFieldTag);
    m_input->onBegin([field](EditBox&) { field->setOpacity(kWhileTyping); });
    m_input->onEnd([field](EditBox&, EditBox::End) { field->setOpacity(0); });
    m_input->onChange([](EditBox&, const std::string& text) {
        if (text.find('<') == text.npos) nlinkItemData.clear();
    });
}

void ChatBar::AddButtons() {
    constexpr Color kPressed{255, 255, 255, 25};
    m_channelButton = MenuItem::create(nullptr, nullptr, nullptr, [this](MenuItem&) { onMainChatChannelClicked(); });
    m_channelButton->setName("chat channel");
    m_channelButton->setPosition(71, 25);
    m_channelButton->setScale(0.7f);
    ShowChannel("CH_NEARBY");

    m_faceButton = MakeClearButton("chat face", {28, 28}, kPressed, [this](MenuItem&) { onMainChatFaceClicked(); });
    m_faceButton->setPosition(324, 33);
    auto* const send = MakeClearButton("chat send", {64, 40}, kPressed, [this](MenuItem&) { m_chat.onsendCallback(); });
    send->setPosition(372, 33);

    m_menu = MenuVN::create({m_channelButton, m_faceButton, send});
    m_panel->add(m_menu, 2);
}

// --- Channels --------------------------------------------------------------------------------------------------------

void ChatBar::ShowChannel(std::string_view title) {
    Sprite* const normal = Sprite::create(ChannelPicture(title, 0));
    if (!normal) return;
    m_channelButton->setNormal(normal);
    m_channelButton->setPressedNode(Sprite::create(ChannelPicture(title, 1)));
}

/// True when it was open.
static bool TakeAway(Weak<Node>& popup) {
    Node* const node = std::exchange(popup, {});
    if (!node || !node->parent()) return false;
    node->remove();
    return true;
}

void ChatBar::onMainChatChannelClicked() {
    PlayClick();
    if (TakeAway(m_channelList)) return;
    if (m_chat.pad().GetChannelCount() == 0) m_chat.pad().QueryAllChannel();
    AddChannelList();
}

void ChatBar::AddChannelList() {
    auto* const list = ColorLayer::create({0, 0, 0, 185}, {kRowSize.width, 98});
    list->setPosition(m_holder.toLocal(m_menu->toWorld(m_channelButton->position())) + Vec2{-22, 24});
    m_holder.add(list, 9, "chat channels");
    m_channelList = list;

    auto* const menu = Menu::create();
    list->add(menu, 2);
    float y = 73;
    for (const ChannelRow& row : kChannelRows) {
        auto* const item = MakeClearButton(row.title, kRowSize, {255, 220, 0, 35}, [this, &row](MenuItem&) {
            m_chat.setchatCurChannel(row.title);
            TakeAway(m_channelList);
        });
        FillChannelRow(*item, row);
        AddAt(*menu, item, {0, y}, {0, 0});
        y -= kRowSize.height;
    }
}

// --- Emoticons -------------------------------------------------------------------------------------------------------

void ChatBar::onMainChatFaceClicked() {
    PlayClick();
    if (TakeAway(m_facePicker)) return;
    Node* const picker = g_ChatWindows.facePicker(*m_faceButton, [this](int face) { onMainChatFaceSelected(face); });
    m_holder.add(picker, 10);
    m_facePicker = picker;
}

void ChatBar::onMainChatFaceSelected(int emoticon) {
    m_input->setText(m_input->text() + FormatText("(:%02d)", emoticon));
}

// --- Dragging --------------------------------------------------------------------------------------------------------

bool ChatBar::onMainChatInputMoveBegan(const Touch& touch) {
    if (!m_panel->hit(touch.point) || kControls.contains(m_panel->toLocal(touch.point))) return false;
    m_dragStartX = m_panel->position().x;
    return true;
}

/// Beside the stick, which lies above it and would keep it.
void ChatBar::onMainChatInputMoveMoved(const Touch& touch) {
    const float leftmost = m_holder.toLocal({HRocker::FreeGrabArea().right(), 0}).x;
    const float rightmost = std::max(leftmost, screen().visible.size.width - kSize.width);
    m_panel->setPosition(std::clamp(m_dragStartX + touch.point.x - touch.start.x, leftmost, rightmost),
                         m_panel->position().y);
}
