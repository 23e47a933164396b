#include "ui/social/KuiTeamVN.h"

#include "base/text/PlayerName.h"
#include "core/shell/GameDataKind.h"
#include "core/shell/KCoreShell.h"
#include "core/shell/TeamOperationKind.h"
#include "engine/io/Files.h"
#include "ui/common/Buttons.h"
#include "ui/common/Captions.h"
#include "ui/common/Fitting.h"
#include "ui/common/RowList.h"

#include <algorithm>

using namespace engine;
namespace Team = TeamOperationKind;

static constexpr Size kListSize{126, 110}, kRow{126, 14};
static constexpr std::string_view kRowButton = "TextButton";

static std::string Picture(std::string_view name) { return FormatText("\\ui\\team\\%s.spr", name); }

static void AddAt(Node& parent, Node* node, Vec2 corner, std::string_view name) {
    node->setAnchor({0, 0});
    node->setPosition(corner);
    parent.add(node, 1, name);
}

// --- Building it -----------------------------------------------------------------------------------------------------

KuiTeamVN* KuiTeamVN::create(OnClose onClose) { return make<KuiTeamVN>(std::move(onClose)); }

bool KuiTeamVN::init(OnClose onClose) {
    if (!g_pCoreShell ||
        !GameWindow::init(SprPicture(Picture("teambox")), {.dragBy = DragBy::Frame}, std::move(onClose)))
        return false;
    addDialogData();
    AddButtons();
    UpdateData(nullptr);
    if (m_memberList) m_memberList->jumpToBottom();
    return true;
}

void KuiTeamVN::addDialogData() {
    constexpr const char* kFont = "fonts/gb_song.ttf";  // not every package has it
    const char* const font = findFile(kFont).empty() ? "" : kFont;
    AddAt(frame(), m_leadership = Label::create("", font, 12), {72, 36}, "leadership");

    const auto foundOrLeave = [this](bool selected) {
        m_box->setSelected(!selected);  // until the server has done it
        selected ? g_pCoreShell->TeamOperation(Team::Create{}) : g_pCoreShell->TeamOperation(Team::Leave{});
    };
    m_box = SprCheckBox(Picture("btn_team"), false, foundOrLeave, {.checked = 2, .pressed = 2, .disabled = 1});
    if (!m_box) return;
    AddAt(frame(), m_box, {105, 13}, "has party");

    m_memberList = AddList("members", 5);
    m_memberList->OnPress([this](int row, Vec2) { ChooseMember(m_members[row].id); });
    m_nearbyList = AddList("nearby", frameSize().width / 2 + 40);
    m_nearbyList->OnPress([this](int row, Vec2) { ChooseNearby(row); });
}

RowList* KuiTeamVN::AddList(std::string_view name, float left) {
    auto* const list = RowList::create(kListSize);
    AddAt(frame(), list, {left, frameSize().height / 2 - 50}, name);
    return list;
}

/// All of them or none. Which can be pressed is settled here, for as long as the window is open.
void KuiTeamVN::AddButtons() {
    const auto team = g_pCoreShell->TeamOperation(Team::GetTeamInfo{});
    const bool leads = team && team->captain;
    const struct {
        std::string_view name;
        float y;
        void (KuiTeamVN::*action)();
        bool enabled;
    } rows[] = {
        {"btn_invite", 163, &KuiTeamVN::Invite, true},          {"btn_kick", 143, &KuiTeamVN::Kick, leads},
        {"btn_appoint", 123, &KuiTeamVN::Appoint, leads},       {"btn_refesh", 103, &KuiTeamVN::OnRefresh, true},
        {"btn_leave", 83, &KuiTeamVN::Leave, team.has_value()},
    };

    MenuItem* const close = AddCloseButton(Picture("btn_close"), {});
    if (!close) return;
    close->setAnchor({0, 0.5f});
    close->setPosition(265, frameSize().height - 207);
    for (const auto& row : rows) {
        const auto act = [this, action = row.action](MenuItem&) {
            if (m_box) (this->*action)();
        };
        MenuItem* const button =
            AddButton(SprButton(Picture(row.name), act, {.pressed = 1}), {frameSize().width / 2, row.y});
        if (!button) return menu().removeChildren();
        button->setAnchor({0, 0});
        button->setEnabled(row.enabled);
    }
}

// --- What it shows ---------------------------------------------------------------------------------------------------

static void AddRow(RowList& list, std::string_view text) {
    constexpr float kWidestTitle = kRow.width - 6;
    auto* const button = Button::create({.normal = "ui/textbg.png", .pressed = "ui/state/life_pk.png"});
    button->setNineSlice(true);
    button->setContentSize(kRow);
    button->setTitle(text, "", 12);
    Label& title = *button->titleLabel();
    NarrowTo(title, kWidestTitle);
    AddAt(*list.AddRow(kRow.height), button, {}, kRowButton);
}

static void Fill(RowList& list, const std::vector<KUiPlayerItem>& players) {
    list.clear();
    for (const KUiPlayerItem& player : players) AddRow(list, PlayerNameToUtf8(player.name));
}

static void MarkRow(RowList& list, int chosen) {
    for (int row = 0; row < list.count(); row++)
        list.row(row)->child<Button>(kRowButton)->titleLabel()->setColor(row == chosen ? TextColor::kYellow : Color{});
}

void KuiTeamVN::UpdateData(const KUiPlayerTeam* given) {
    m_leadership->setText(std::to_string(g_pCoreShell->GetGameData(GameDataKind::OwnTeamInfo{}).level));
    if (!m_box) return;
    const KUiPlayerTeam team =
        given ? *given : g_pCoreShell->TeamOperation(Team::GetTeamInfo{}).value_or(KUiPlayerTeam{});
    m_box->setSelected(team.captain);

    m_members = g_pCoreShell->TeamOperation(Team::GetMemberInfo{});
    if (std::ssize(m_members) != team.size) m_members.clear();
    Fill(*m_memberList, m_members);
    ChooseMember(m_chosenMember);
    OnRefresh();
}

void KuiTeamVN::OnRefresh() {
    m_nearby = g_pCoreShell->GetGameData(GameDataKind::AroundPlayersForTeamInvite{});
    Fill(*m_nearbyList, m_nearby);
    ChooseNearby(m_chosenNearby);
    if (m_nearby.empty()) AddRow(*m_nearbyList, KeyText("Team_Nothing_Close"));
}

void KuiTeamVN::ChooseMember(uint32_t id) {
    const auto member = std::ranges::find(m_members, id, &KUiPlayerItem::id);
    m_chosenMember = member == m_members.end() ? 0 : id;
    MarkRow(*m_memberList, static_cast<int>(member - m_members.begin()));
}

void KuiTeamVN::ChooseNearby(int row) {
    m_chosenNearby = row;
    if (!m_nearby.empty()) MarkRow(*m_nearbyList, row);
}

// --- Its buttons -----------------------------------------------------------------------------------------------------

void KuiTeamVN::Invite() {
    if (m_chosenNearby >= 0 && m_chosenNearby < std::ssize(m_nearby))
        g_pCoreShell->TeamOperation(Team::Invite{m_nearby[m_chosenNearby]});
}

void KuiTeamVN::Kick() {
    if (m_chosenMember) g_pCoreShell->TeamOperation(Team::Kick{m_chosenMember});
}

void KuiTeamVN::Appoint() {
    if (m_chosenMember) g_pCoreShell->TeamOperation(Team::ChangeCaptain{m_chosenMember});
}

void KuiTeamVN::Leave() { g_pCoreShell->TeamOperation(Team::Leave{}); }
