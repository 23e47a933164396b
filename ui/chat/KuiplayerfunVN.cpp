/*
 * Builds and drives the chat window: a draggable frame with a close and a clear button, the pages,
 * and a bar with the edit box, the channel picture and the buttons for faces and sending. The bar
 * is optional: without its picture `m_input` and `m_channelIcon` stay null, so the methods that
 * write to them from outside test them first. Text enters the edit box by typing, through the two
 * setters or from the face picker, and leaves through `ChatSender`. The link data in
 * `nlinkItemData` is shared with code outside the window and is emptied once the input holds no
 * "<".
 */
#include "ui/chat/KuiplayerfunVN.h"

#include "base/ClientState.h"
#include "base/data/KIniFile.h"
#include "base/text/CutUtf8.h"
#include "base/text/PlayerName.h"
#include "base/text/Translate.h"
#include "core/protocol/Characters.h"
#include "core/shell/KCoreShell.h"
#include "engine/app/App.h"
#include "engine/widget/EditBox.h"
#include "game/ButtonClick.h"
#include "game/KgameWorldVN.h"
#include "game/chat/ChatBoxes.h"
#include "game/chat/ChatPanel.h"
#include "game/chat/ItemLink.h"
#include "game/windows/Openers.h"
#include "ui/chat/ChatSender.h"
#include "ui/chat/KuiFaceSelector.h"
#include "ui/common/Buttons.h"
#include "ui/common/Captions.h"
#include "ui/social/KuiSelPlayerChatFunVN.h"

using namespace engine;

static constexpr std::string_view kFrame = "\\ui\\playerfun\\bg.spr", kBar = "\\ui\\playerfun\\chatbox.spr",
                                  kClose = "\\ui\\common\\btn_close_3.spr", kClear = "\\ui\\playerfun\\btn_new.spr",
                                  kFaces = "\\update10\\Spr\\Ui3\\btn\\icon_chat_vn.spr",
                                  kSend = "\\ui\\playerfun\\btn_send.spr";

// --- Building it -----------------------------------------------------------------------------------------------------

KuiplayerfunVN* KuiplayerfunVN::create(OnClose onClose) { return make<KuiplayerfunVN>(std::move(onClose)); }

// Fails only when the frame itself cannot be made. A missing button or bar picture still gives a
// window, though one without a place to type.
bool KuiplayerfunVN::init(OnClose onClose) {
    if (!GameWindow::init(SprPicture(kFrame), {.dragBy = DragBy::Frame})) return false;
    frame().setName("chat window");
    PlaceFrame({screen().visible.left() + 10, screen().visible.center().y});
    // This data does not belong to the window object, so links from an earlier window would
    // otherwise remain beside an empty edit box.
    nlinkItemData.clear();
    if (g_pCoreShell) addDialogData();
    if (AddFootButtons(std::move(onClose))) AddInputBar();
    return true;
}

// A file that does not load brings up a message box but does not stop the building. The page
// callback tells the game's chat first and then changes the picture here; while `init` is still
// running there is no channel picture yet, and that second step does nothing.
void KuiplayerfunVN::addDialogData() {
    KIniFile file;
    if (!file.Load("\\Ui\\Ui3\\UiPlayerFunVN.ini") && g_GameWorld)
        g_GameWorld->openers().ccMessageBox_new(KeyText("G_ERROR_LOAD") + " File UiPlayerFunVN Miss", "Warning", false);
    channels().Load(file);
    pages().AddTo(frame(), [this](std::string_view title) {
        if (g_GameWorld) g_GameWorld->chat().setchatCurChannel(title);
        setchatCurChannel(title);
    });
}

// Both buttons are made before either is added, so a failure leaves the frame with neither, and
// `init` then leaves out the bar as well.
bool KuiplayerfunVN::AddFootButtons(OnClose onClose) {
    MenuItem* const close = WindowButton(kClose, std::move(onClose));
    MenuItem* const clear = WindowButton(kClear, [this] { pages().Clear(); });
    if (!close || !clear) return false;
    AddButton(close, {frameSize().width / 2 + 100, 17});
    AddButton(clear, {frameSize().width / 2 - 100, 17});
    return true;
}

void KuiplayerfunVN::AddInputBar() {
    Sprite* const bar = SprPicture(kBar);
    if (!bar) return;
    const float width = bar->contentSize().width;
    bar->setPosition(width / 2 + 57, 52);
    frame().add(bar, 1);

    m_input = EditBox::create({330, 24});
    m_input->setFont(kTypingFont, 16);
    m_input->setPlaceholderFont(kTypingFont, 16, {166, 166, 166});
    m_input->setPlaceholder(KeyText("G_TEXT_INPUT_MSG"));
    m_input->setMaxLength(125);
    m_input->setMode(EditBox::Mode::SingleLine);
    // A link starts with "<". When the player has deleted the last one, the stored data no longer
    // belongs to anything in the text.
    m_input->onChange([](EditBox&, const std::string& text) {
        if (text.find('<') == text.npos) nlinkItemData.clear();
    });
    m_input->setPosition(width / 2 - 20, 17);
    bar->add(m_input, 1, "chat window input");

    m_channelIcon = Sprite::create();
    m_channelIcon->setPosition(17, 18);
    // A picture 39 wide comes out 35 wide.
    m_channelIcon->setScale(35.f / 39);
    bar->add(m_channelIcon, 1, "chat window channel");
    // Must come after the icon is made, since without one the call does nothing.
    setchatCurChannel("CH_NEARBY");

    auto* const buttons = Menu::create();
    bar->add(buttons, 1);
    // Made with an empty action and given its callback afterwards, because `onPicCallback` needs
    // the button itself to create the picker from.
    if (MenuItem* const faces = WindowButton(kFaces, {})) {
        faces->setCallback([this](MenuItem& button) { onPicCallback(button); });
        faces->setPosition(width - 50, 17);
        faces->setScale(1.4f);
        buttons->add(faces);
    }
    if (MenuItem* const send = WindowButton(kSend, [this] { onsendCallback(); })) {
        send->setPosition(width - 17, 17);
        buttons->add(send);
    }
}

// Only moves the frame, so the typed text and the pages survive hiding. With a visible left edge
// of 0 and a width of 400, x is 210 when shown and -400 when hidden. The height is centred again
// each time, so a place to which the player dragged the window is not kept.
void KuiplayerfunVN::_removeDelegate(bool shown) {
    const Rect& visible = screen().visible;
    const float width = frameSize().width;
    frame().setPosition(shown ? visible.left() + width / 2 + 10 : -(width + visible.left()), visible.center().y);
}

// --- The input -------------------------------------------------------------------------------------------------------

void KuiplayerfunVN::setIuPitText(std::string_view typed) {
    if (m_input) m_input->setText(typed);
}

// Appends the translated text to what is typed. It refuses while the input holds a "<", which
// keeps a second link from joining the first, and also when there is no bar. Joined text beyond
// the limit loses its end.
bool KuiplayerfunVN::setIuPitText_(std::string_view text) {
    constexpr size_t kLongest = 255;
    if (!m_input || m_input->text().find('<') != std::string::npos) return false;
    m_input->setText(CutUtf8(m_input->text() + translate(text), kLongest));
    return true;
}

void KuiplayerfunVN::setchatCurChannel(std::string_view title) {
    if (m_channelIcon) m_channelIcon->setTexture(ChannelPicture(title, 0));
}

// --- Buttons ---------------------------------------------------------------------------------------------------------

void KuiplayerfunVN::onsendCallback() {
    PlayClick();
    ChatSender::onsendCallback_(std::string(m_input->text()));  // a copy: sending changes the input
    ClosePicker();
}

/// True when it was open.
bool KuiplayerfunVN::ClosePicker() {
    // The picker is held weakly. One that has been destroyed, or taken off its parent by other
    // code, counts as closed.
    if (!m_picker || !m_picker->parent()) return false;
    m_picker->remove();
    return true;
}

// Works as a switch: the first press opens the picker, the next one closes it.
void KuiplayerfunVN::onPicCallback(Node& button) {
    constexpr int kAboveButtons = 5;
    PlayClick();
    if (ClosePicker()) return;
    // `m_input` needs no test here, because the faces button is made only after the edit box.
    // Emoticon 7 adds "(:07)" to the end of the text.
    m_picker = KuiFaceSelector::create_(
        button, [this](int emoticon) { m_input->setText(m_input->text() + FormatText("(:%02d)", emoticon)); });
    frame().add(m_picker, kAboveButtons);
}

// The checks run on the wire form of the name: the limit of 31 counts its bytes, not the letters
// shown, and the comparison with the player's own name is made in that form too.
bool KuiplayerfunVN::openChatContactActions(std::string_view name, Vec2 point) {
    constexpr size_t kLongestName = 31;
    constexpr int kPopupTag = 1001;
    const std::string recipient = PlayerNameToWire(name);
    if (recipient.empty() || recipient.size() > kLongestName || recipient == OwnName()) return false;
    Node* const popup = KuiSelPlayerChatFunVN::create(recipient, frame().toLocal(point));
    // The tag keeps it to one popup: the one for the player chosen before goes before the new one
    // is added.
    frame().removeChild(kPopupTag);
    frame().add(popup, 1, kPopupTag);
    return popup != nullptr;
}
