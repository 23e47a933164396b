/*
 * Shows one guild and routes requests and answers for it. Opening the window fills it from the
 * player's cached guild data, then asks for the head, announcement, figure counts, own rights and
 * members; the answers arrive later through the Update methods. The shown guild's id and the flag
 * for the own guild change together in SetShownGuild, which passes them to the member list and has
 * the buttons judged anew. New rights and the member list's callback lead to the same check in
 * LoadTongFunc.
 */
#include "ui/social/KuiTongInfoVN.h"

#include "base/file/Path.h"
#include "core/player/KPlayer.h"
#include "engine/app/App.h"
#include "ui/common/Buttons.h"
#include "ui/social/KuiTongPowerVN.h"
#include "ui/social/TongAnnouncement.h"

#include <algorithm>

using namespace engine;

static constexpr std::string_view kFrame = "\\ui\\tong\\bg.spr";
static constexpr WindowStyle kStyle{.offset = {12, 0}};
static constexpr float kTitleBand = 42;
static constexpr Vec2 kBottomMenu{407, 19};
static constexpr float kBottomGap = 48;
static constexpr size_t kLongestName = 31;  // of a record

static const KPlayerTong& Tong() { return ClientPlayer().m_Tong; }

KuiTongInfoVN* KuiTongInfoVN::create(OnClose onClose) { return make<KuiTongInfoVN>(std::move(onClose)); }

bool KuiTongInfoVN::init(OnClose onClose) {
    if (!GameWindow::init(SprPicture(kFrame), kStyle, std::move(onClose))) return false;
    addDialogData();
    AddBottomMenu();
    RefeshTongInfo();
    return true;
}

void KuiTongInfoVN::addDialogData() {
    m_summary.AddTo(frame());
    frame().add(m_announcement = TongAnnouncement::create(), 1, "announcement");
    m_members.AddTo(frame(), [this] { LoadTongFunc(); });
    // The buttons are made only when the player is in a guild as the window is built. Otherwise
    // LoadTongFunc still runs, and EnableFor passes over the empty slots.
    if (Tong().m_bInTong) m_buttons.AddTo(*this, [this](TongFunction function) { Use(function); });
}

void KuiTongInfoVN::AddBottomMenu() {
    std::vector<MenuItem*> buttons{
        WindowButton("\\ui\\tong\\btnentermap.spr", [this] { EnterMapCallback(); }),
        WindowButton("\\ui\\tong\\btnrefresh.spr", [this] { RefeshListCallback(); }),
        WindowButton("\\ui\\tong\\btntonglist.spr", [this] { OpenListCallBackFunc(); }),
        WindowButton("\\ui\\common\\btn_close_4_1.spr", [this] { buttonCallBackFunc(); }),
    };
    // The close button must get its name before the erase: only while failed buttons still hold
    // their null places is the last entry surely the close button.
    if (buttons.back()) buttons.back()->setName("close_guild");
    std::erase(buttons, nullptr);
    Menu* const row = Menu::create(buttons);
    row->alignRow(kBottomGap);
    row->setPosition(kBottomMenu);
    frame().add(row, 1);
}

// --- Asking ----------------------------------------------------------------------------------------------------------

void KuiTongInfoVN::RefeshTongInfo() {
    if (!Tong().m_bInTong) return ClearInfo();
    ApplyCachedSelfTongInfo();
    RequestTongDetailPages();
}

void KuiTongInfoVN::ApplyCachedSelfTongInfo() {
    // Puts known data on the window before the server answers. A stored count of 12 is passed on
    // as 11, and 0 and 1 both as 0, so it never goes negative; a level below 1 becomes 1. The
    // record has no announcement, so UpdateInfo leaves that text alone.
    const KPlayerTong& tong = Tong();
    UpdateInfo({.name = tong.m_szName.substr(0, kLongestName),
                .masterName = tong.m_szMasterName.substr(0, kLongestName),
                .camp = tong.m_nCamp,
                .credit = tong.m_nMoney,
                .memberCount = std::max(tong.m_nMemberCount, 1) - 1,
                .level = std::max(tong.m_nLevel, 1)});
}

void KuiTongInfoVN::RequestTongDetailPages() {
    if (Tong().m_szName.empty()) return;
    // Used here for the id it yields from the name, not for a file. When it yields 0, the id kept
    // by the guild part is taken.
    const uint32_t nameId = g_CheckFileExist(Tong().m_szName);
    // This must come before the requests, because RequestHead and RequestOwnRights send the
    // m_guildId that is set here.
    SetShownGuild(nameId ? nameId : Tong().GetTongNameID(), true);
    RequestHead();
    RequestOwnRights();
    m_members.Reload();
}

void KuiTongInfoVN::RequestHead() const {
    Tong().ApplyLinuxTongHead(m_guildId);
    Tong().ApplyLinuxTongAnnouncement(m_guildId);
    Tong().ApplyLinuxTongFigureCount(m_guildId);
}

/// In vain before the core knows the player's member id, which a page of members may bring.
void KuiTongInfoVN::RequestOwnRights() {
    m_ownRightsAsked = Tong().ApplyLinuxTongMemberRight(m_guildId, Tong().m_dwMemberId);
}

// --- Showing ---------------------------------------------------------------------------------------------------------

void KuiTongInfoVN::UpdateInfo(const KClientTongInfo& guild) {
    if (guild.name.empty() && !Tong().m_bInTong) return ClearInfo();  // the player's own state, after leaving
    m_guild = guild;
    m_summary.Show(guild);
    // A record without an announcement does not wipe the text on show; only ClearInfo or a direct
    // update can empty it.
    if (!guild.announcement.empty()) UpdateTongAnnounce(guild.announcement);
    // A record without a name can't yield an id, so the current one is kept.
    SetShownGuild(guild.name.empty() ? m_guildId : g_CheckFileExist(guild.name), guild.name == Tong().GetTongName());
}

void KuiTongInfoVN::SetShownGuild(uint32_t nameId, bool isOwn) {
    m_guildId = nameId;
    m_ownGuildShown = isOwn;
    m_members.SetGuild(nameId, isOwn);
    LoadTongFunc();
}

void KuiTongInfoVN::ClearInfo() {
    m_summary.Clear();
    UpdateTongAnnounce({});
    m_members.Clear();
    // The rights are emptied before SetShownGuild, which enables the buttons from them. Id 0
    // stands for no guild, yet it goes with the flag for the own guild, the state the window
    // starts in.
    m_ownRights = {};
    SetShownGuild(0, true);
}

void KuiTongInfoVN::UpdateTongAnnounce(std::string_view text) { m_announcement->Show(text); }

void KuiTongInfoVN::UpdateMemberList(int first, std::span<const KTongMemberItem> rows, TongFigure kind, int sortType) {
    // Catches up on the request that failed for want of the member id. Once one has been accepted,
    // further pages don't repeat it.
    if (m_ownGuildShown && !m_ownRightsAsked) RequestOwnRights();
    m_members.ShowPage(first, rows, kind, sortType);
}

void KuiTongInfoVN::UpdatePlayerPower(const TongRightFlags& rights) {
    m_ownRights = rights;
    LoadTongFunc();
}

void KuiTongInfoVN::UpdateMemberPower(uint32_t memberId, const TongRightFlags& rights) {
    // The dialog may have been closed before the answer came; then there is no such child and the
    // answer is dropped.
    if (auto* const dialog = child<KuiTongPowerVN>(kRightsDialog)) dialog->UpdateMemberPower(memberId, rights);
}

void KuiTongInfoVN::LoadTongFunc() {
    // Outside a guild the figure counts as None, whatever value m_nFigure still holds.
    const TongFigure figure = Tong().m_bInTong ? Tong().m_nFigure : TongFigure::None;
    m_buttons.EnableFor({figure, m_ownRights, m_ownGuildShown, m_members.Selected()});
}

// --- Dragging, in the window's own space, which the scene has scaled ---------------------------------------------------

bool KuiTongInfoVN::touchBegan(const Touch& touch) {
    if (!GameWindow::touchBegan(touch)) return false;
    // y grows upwards, so the band is the top 42 units: in a frame 500 high, y from 458 up. The
    // grip stores the way from finger to frame position, so the frame doesn't jump to the finger.
    // A touch below the band by the same finger id ends the old grip, which would otherwise go on
    // dragging.
    if (frame().toLocal(touch.point).y >= frameSize().height - kTitleBand)
        m_grip = {touch.id, frame().position() - toLocal(touch.point)};
    else if (m_grip && m_grip->finger == touch.id)
        m_grip.reset();
    return true;
}

void KuiTongInfoVN::touchMoved(const Touch& touch) {
    if (!m_grip || m_grip->finger != touch.id) return;
    // Keeps the whole frame on the screen along one axis. With size 600 and room 1000 the position
    // stays within 300 to 700. A frame larger than the room keeps its place, since std::clamp must
    // not get a lower bound above the upper one.
    const auto follow = [](float now, float wanted, float size, float room) {
        return size > room ? now : std::clamp(wanted, size / 2, room - size / 2);
    };
    const Vec2 now = frame().position(), wanted = toLocal(touch.point) + m_grip->toFrame;
    frame().setPosition({follow(now.x, wanted.x, frameSize().width, screen().size.width),
                         follow(now.y, wanted.y, frameSize().height, screen().size.height)});
}
