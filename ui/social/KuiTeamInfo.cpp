#include "ui/social/KuiTeamInfo.h"

#include "base/common/KRandom.h"
#include "base/text/Literals.h"
#include "base/text/PlayerName.h"
#include "core/npc/KNpc.h"
#include "core/shell/GameDataKind.h"
#include "core/shell/KCoreShell.h"
#include "core/shell/TeamOperationKind.h"
#include "core/world/KNpcSet.h"
#include "engine/app/App.h"
#include "game/KgameWorldVN.h"
#include "game/chat/ChatHistory.h"
#include "game/chat/ChatPanel.h"
#include "game/windows/Openers.h"
#include "scene/draw/Kgetinidata.h"
#include "ui/common/Captions.h"
#include "ui/common/Fitting.h"
#include "ui/common/GameWindow.h"

#include <algorithm>

using namespace engine;

static constexpr Size kPanelSize{120, 250};
static constexpr int kRows = 8;
static constexpr float kRowStep = 30, kWidestName = 92;
static constexpr Caption kName{.name = "member name", .place = {26, 14}, .anchor = Caption::kLowerLeft};

static std::string Picture(const std::string& name) { return Gbk("\\spr\\Ui4\\主界面\\组队预览\\" + name + ".spr"); }

static Sprite* AddPicture(Node& parent, const std::string& name, Vec2 corner) {
    Sprite* const picture = SprPicture(Picture(name));
    if (!picture) return nullptr;
    picture->setAnchor({0, 0});
    picture->setPosition(corner);
    parent.add(picture, 0, name);
    return picture;
}

KuiTeamInfo* KuiTeamInfo::create_() { return make<KuiTeamInfo>(); }

bool KuiTeamInfo::init() {
    if (!g_pCoreShell || !Layer::init()) return false;
    add(m_panel = Node::create(), 0, "party preview");
    m_panel->setContentSize(kPanelSize);
    addDialogData();
    setTouch(TouchMode::OneByOne);
    setUpdating(true);
    return true;
}

void KuiTeamInfo::addDialogData() {
    for (int row = 1; row <= kRows; row++) {
        Sprite* const back = AddPicture(*m_panel, "background", {0, kPanelSize.height - kRowStep * float(row)});
        if (!back) return;
        m_rows.push_back({back, AddPicture(*back, "男1", {1, 1}), AddPicture(*back, "blood", {26, 5}),
                          AddPicture(*back, "mana", {26, 2}), AddCaption(*back, kName)});
    }
    m_rows.front().name->setColor(TextColor::kYellow);  // the captain
}

/// At the left edge, or right of the chat history where that lies there.
void KuiTeamInfo::PlacePanel() {
    constexpr float kGap = 4;
    const Rect& visible = screen().visible;
    Rect place{{visible.left() + 10, visible.top() - 362}, kPanelSize};
    const Rect history = g_GameWorld ? g_GameWorld->chat().history().GetMainChatPanelRect() : Rect{};
    if (history.intersects(place)) place.origin.x = history.right() + kGap;
    m_panel->setPosition(place.origin);
}

// --- What it shows ---------------------------------------------------------------------------------------------------

void KuiTeamInfo::UpdateData(const KUiPlayerTeam* given) {
    const auto team = given ? *given : g_pCoreShell->TeamOperation(TeamOperationKind::GetTeamInfo{});
    auto members = g_pCoreShell->TeamOperation(TeamOperationKind::GetMemberInfo{});
    if (!team || std::ssize(members) != team->size) members.clear();
    members.resize(m_rows.size());
    for (size_t row = 0; row < m_rows.size(); row++) m_rows[row].Show(members[row]);
    PlacePanel();
}

/// The server tells nobody's portrait: who is in sight gets a woman's, everybody else a man's.
static std::string PortraitByChance(uint32_t id) {
    constexpr uint32_t kMen = 24, kWomen = 11;
    const bool isGone = g_pCoreShell->GetGameData(GameDataKind::NpcGone{id});
    return Picture((isGone ? "男" : "女") + std::to_string(g_Random(isGone ? kMen : kWomen) + 1));
}

void KuiTeamInfo::memberListData::Show(const KUiPlayerItem& member) {
    id = member.id;
    background->setVisible(id != 0);
    if (!id) return;
    name->Show(PlayerNameToUtf8(member.name));
    NarrowTo(*name, kWidestName);
    if (Texture* const face = _getinidata.findinidata_one(PortraitByChance(id), 0); face && portrait)
        portrait->setTexture(face);
}

static void Fill(Sprite* bar, int value, int most) {
    if (bar) bar->setScale(std::clamp(float(value) / float(std::max(most, 1)), 0.f, 1.f), 1);
}

void KuiTeamInfo::memberListData::setPicPersent() const {
    const KNpc* const member = id ? FindNpc(NpcSet.SearchID(id)) : nullptr;
    if (!member) return;
    Fill(life, member->m_nCurLife, member->m_nCurLifeMax);
    Fill(mana, member->m_nCurMana, member->m_nCurManaMax);
}

void KuiTeamInfo::update(Seconds) {
    for (const memberListData& row : m_rows) row.setPicPersent();
}

bool KuiTeamInfo::touchBegan(const Touch& touch) {
    const auto row = std::ranges::find_if(
        m_rows, [&](const memberListData& each) { return each.id && each.background->hit(touch.point); });
    if (row == m_rows.end()) return false;
    const int member = NpcSet.SearchID(row->id);
    if (g_GameWorld && member != OwnNpcIndex()) g_GameWorld->openers().OpenSelNpcDialog(member, -1);
    return true;
}
