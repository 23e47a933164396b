// What the buttons of the guild window do. Who may press them is settled by `MayPress`.

#include "base/file/Path.h"
#include "core/player/KPlayer.h"
#include "core/shell/KCoreShell.h"
#include "ui/common/KuigetStringVN.h"
#include "ui/social/KuiTongInfoVN.h"
#include "ui/social/KuiTongListVN.h"
#include "ui/social/KuiTongPowerVN.h"
#include "ui/social/TongDialogs.h"
#include "ui/social/TongMemberDialogs.h"

using enum TongFunction;

// Layers handed to OpenDialog: the rights dialog and the guild list use the lower, the money input
// the higher, which puts it over both.
static constexpr int kAboveDialogs = 5, kAboveAll = 8;

static const KPlayerTong& Tong() { return ClientPlayer().m_Tong; }

// The guild list is left out on purpose of the check: the function buttons still work while it is
// open, and its own button can close it again.
bool KuiTongInfoVN::HasDialog() const {
    return IsDialogOpen(kSmallDialog) || IsDialogOpen(kRightsDialog) || IsDialogOpen(kMoneyInput);
}

// --- The function buttons --------------------------------------------------------------------------------------------

void KuiTongInfoVN::Use(TongFunction function) {
    // These two come before the check for open dialogs, so the filter can be switched and the
    // money input asked for while another dialog is up.
    if (function == Deposit) return SaveMoneyCallback();
    if (function == OnlineFilter) return m_members.ToggleOnlineFilter();
    if (HasDialog()) return;

    const auto open = [this](engine::Node* dialog) { OpenDialog(kSmallDialog, dialog); };
    switch (function) {
        case MenTitle: return open(KuiTongNameVN::create(KuiTongNameVN::kMen));
        case WomenTitle: return open(KuiTongNameVN::create(KuiTongNameVN::kWomen));
        case Camp: return open(KuiTongChangeCamVN::create());
        case Announcement: return open(KuiTongDiaryVN::create());
        // The callback holds this window, so the window must outlive the dialog. SortBy also
        // reloads the list.
        case Sort: return open(KuiTongSearchVN::create([this](TongMemberSort sort) { m_members.SortBy(sort); }));
        // Declaring war and leaving open no dialog here; the request goes out at once.
        case DeclareWar: Tong().ApplyLinuxTongDeclareWar(m_guildId); return;
        case Leave: return g_pCoreShell->TongOperation(TongOperationKind::MemberAction{TongMemberActionKind::Leave});
        // What is left needs a selected member and does nothing without one. Functions that
        // UseOnMember has no case for, such as Withdraw, end in its default.
        default:
            if (const KTongMemberItem* const member = m_members.Selected()) UseOnMember(function, *member);
    }
}

// The member is a reference into the list's own storage and holds only until the list changes, so
// it must not be kept past this call.
void KuiTongInfoVN::UseOnMember(TongFunction function, const KTongMemberItem& member) {
    const auto open = [this](engine::Node* dialog) { OpenDialog(kSmallDialog, dialog); };
    switch (function) {
        case HandOver: return open(KuiTongMemberChangeVN::create(TongMemberActionKind::ChangeMaster, member));
        case Kick: return open(KuiTongMemberChangeVN::create(TongMemberActionKind::Kick, member));
        case Appoint: return open(KuiTongPositionVN::create(member, m_guild));
        case OwnTitle: return open(KuiTongNameVN::create({member.memberId, member.figure}));
        case Rights:
            // The dialog is created with the member's id alone. His rights are requested
            // separately, and only if the dialog did open.
            if (OpenDialog(kRightsDialog, KuiTongPowerVN::create(member.memberId), kAboveDialogs))
                Tong().ApplyLinuxTongMemberRight(m_guildId, member.memberId);
            return;
        default: return;
    }
}

// Takes 1 to 100. The callback gets no value when there is no input to use, and then nothing is
// sent. It captures nothing, so it does not depend on this window.
void KuiTongInfoVN::SaveMoneyCallback() {
    const InputRequest amount{.title = KeyText("InputMoney"),
                              .minimum = 1,
                              .maximum = 100,
                              .kind = InputRequest::kNumber,
                              .mode = InputMode::Local};
    const auto deposit = [](const std::optional<std::string>& typed) {
        if (typed) Tong().ApplySaveMoney(TypedNumber(*typed));
    };
    OpenDialog(kMoneyInput, KuigetStringVN::create(amount, deposit), kAboveAll);
}

// --- The bottom menu -------------------------------------------------------------------------------------------------

void KuiTongInfoVN::EnterMapCallback() {
    if (m_ownGuildShown) Tong().ApplyLinuxTongEnterMap(m_guildId);
}

// ResetOrder asks for nothing itself, so the reload has to follow it. Clearing the flag lets the
// own rights be asked for anew.
void KuiTongInfoVN::RefeshListCallback() {
    m_members.ResetOrder();
    m_ownRightsAsked = false;
    // With no guild id there is nothing to ask a head or a member page for, so the general refresh
    // takes over.
    if (m_guildId == 0) return RefeshTongInfo();
    RequestHead();
    m_members.Reload();
}

// The same button opens and closes the list, but does neither while one of the dialogs in
// HasDialog is up.
void KuiTongInfoVN::OpenListCallBackFunc() {
    if (HasDialog()) return;
    if (IsDialogOpen(kGuildList)) return CloseDialog(kGuildList);
    OpenDialog(kGuildList, KuiTongListVN::create([this](const std::string& name) { CloseListCallBackFunc(name); }),
               kAboveDialogs);
}

void KuiTongInfoVN::CloseListCallBackFunc(const std::string& guildName) {
    // The id is computed from the name. An empty name, or one that yields 0, leaves the shown
    // guild as it is.
    const uint32_t nameId = guildName.empty() ? 0 : g_CheckFileExist(guildName);
    if (nameId == 0) return;
    // The guild is switched before the refresh, whose requests go by the shown id. The empty
    // announcement takes the old guild's text away in the meantime.
    SetShownGuild(nameId, guildName == Tong().GetTongName());
    UpdateTongAnnounce({});
    RefeshListCallback();
}
