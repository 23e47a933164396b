#include "ui/social/KuiFriendListVN.h"

#include "base/text/PlayerName.h"
#include "core/send/ClientMessage.h"
#include "core/shell/KCoreShell.h"
#include "core/shell/OperationKind.h"
#include "engine/app/App.h"
#include "ui/common/Buttons.h"
#include "ui/common/RowList.h"
#include "ui/social/Contacts.h"

using namespace engine;

namespace {

struct PageButton {
    FriendListPage page;
    std::string_view picture;
    float belowTop;
};
constexpr PageButton kPageButtons[] = {
    {FriendListPage::Friends, "\\ui\\friend\\btn_haohuu.spr", 37},
    {FriendListPage::Enemies, "\\ui\\friend\\btn_cuunhan.spr", 58},
    {FriendListPage::BlackList, "\\ui\\friend\\btn_soden.spr", 79},
};
constexpr Rect kList{{3, 27}, {124, 267}};
constexpr Size kRow{114, 16};
constexpr Color kAway{150, 150, 150}, kChosen{201, 154, 78, 90};

void AskForLists() {
    constexpr int kFriendFamily = 7, kSendLists = 4, kAllLists = 255;
    ClientMessage(ClientMessageId::ExtendFriend).length().u8(kFriendFamily).u8(kSendLists).u8(kAllLists).u8(1).Send();
}

}  // namespace

KuiFriendListVN* KuiFriendListVN::create(OnClose onClose) { return make<KuiFriendListVN>(std::move(onClose)); }

bool KuiFriendListVN::init(OnClose onClose) {
    if (!GameWindow::init(SprPicture("\\ui\\friend\\friendBg.spr"), {.backing = true}, std::move(onClose)))
        return false;
    PlaceFrame({screen().size.width - 240, screen().size.height / 2 + 20});

    m_rows = RowList::create(kList.size);
    m_rows->setPosition(kList.origin);
    m_rows->MarkChosen(kChosen);
    m_rows->OnTap([this](int row, Vec2) { Choose(row); });
    frame().add(m_rows, 1, "relations");
    AddButtons();
    ShowPage(FriendListPage::Friends);
    setUpdating(true);
    AskForLists();
    return true;
}

void KuiFriendListVN::AddButtons() {
    const float middle = frameSize().width / 2;
    for (const auto& [page, picture, belowTop] : kPageButtons)
        m_pageButtons.push_back(AddButton(WindowButton(picture, [this, page = page] { ShowPage(page); }),
                                          {middle, frameSize().height - belowTop}));
    const auto erase = [this] {
        if (g_pCoreShell) g_pCoreShell->OperationRequest(OperationKind::FriendDelete{m_chosen});
    };
    AddButton(WindowButton("\\ui\\common\\btn_del_1.spr", erase), {middle - 35, 13});
    AddCloseButton("\\ui\\common\\btn_close_2.spr", {middle + 35, 13});
}

// --- The page --------------------------------------------------------------------------------------------------------

void KuiFriendListVN::ShowPage(FriendListPage page) {
    m_page = page;
    for (size_t each = 0; each < m_pageButtons.size(); each++)
        if (m_pageButtons[each]) m_pageButtons[each]->setPressed(each == size_t(page));
    LoadPage();
}

void KuiFriendListVN::update(Seconds) {
    if (g_RelationLists[m_page].revision != m_shown.revision) LoadPage();
}

void KuiFriendListVN::LoadPage() {
    m_shown = g_RelationLists[m_page];
    m_rows->clear();
    for (const RelationInfo& entry : m_shown.entries) AddCustomItem(entry);
}

void KuiFriendListVN::AddCustomItem(const RelationInfo& entry) {
    auto* const button = CaptionedWidget(PlayerNameToUtf8(entry.name), {.normal = "ui/textbg_1.png",
                                                                        .pressed = "ui/state/life_pk.png",
                                                                        .size = kRow,
                                                                        .color = entry.state ? Color{} : kAway,
                                                                        .nineSlice = true});
    button->setOpacity(20);
    button->setPosition(kList.size.width / 2, kRow.height / 2);
    m_rows->AddRow(kRow.height)->add(button, 0, "TextButton");
}

void KuiFriendListVN::Choose(int row) {
    m_chosen = m_shown.entries[row].name;
    BeginWhisper(m_chosen);
}
