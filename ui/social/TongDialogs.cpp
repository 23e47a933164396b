/*
 * These three dialogs change something about the whole guild: its camp, its announcement or the
 * order of its member list. Each init loads the frame first and gives up if that fails, then adds
 * its controls and the answer buttons. Confirm reads the control and passes the result on, the
 * first two through the player's guild object, the last through a callback given at creation.
 */
#include "ui/social/TongDialogs.h"

#include "base/text/Translate.h"
#include "core/player/KPlayer.h"
#include "engine/widget/EditBox.h"

// Camp and order are chosen on frames of one layout.
static constexpr float kChoicesY = 77, kChoicesGap = 7;
static constexpr float kAnswersShift = 4, kAnswersY = 15, kAnswersGap = 50;

// --- The camp --------------------------------------------------------------------------------------------------------

bool KuiTongChangeCamVN::init() {
    // Shown as justice, balance, evil, but numbered 1, 3, 2, the numbers that GetFaction names.
    // The value is what Confirm sends, so picture and number must move together.
    static constexpr ChoiceRow::Choice kCamps[] = {
        {"\\ui\\tong\\tongchangecam\\cam_justice.spr", 1},
        {"\\ui\\tong\\tongchangecam\\cam_balance.spr", 3},
        {"\\ui\\tong\\tongchangecam\\cam_evil.spr", 2},
    };
    if (!SmallDialog::init("\\ui\\tong\\tongchangecam\\changecambox.spr", {})) return false;
    const float middle = frameSize().width / 2;
    AddRow(m_camps.Make(kCamps), {middle, kChoicesY}, kChoicesGap);
    AddAnswerRow({middle + kAnswersShift, kAnswersY}, kAnswersGap);
    // A camp that guilds cannot have falls back to the first choice, 1. Outside a guild this
    // chooses nothing, and Confirm sends only what is chosen.
    if (const KPlayerTong& tong = ClientPlayer().m_Tong; tong.m_bInTong)
        m_camps.Choose(IsTongCamp(tong.m_nCamp) ? tong.m_nCamp : kCamps[0].value);
    return true;
}

bool KuiTongChangeCamVN::Confirm() {
    if (const auto camp = m_camps.Chosen()) ClientPlayer().m_Tong.SetTongCamp(*camp);
    return true;
}

// --- The announcement ------------------------------------------------------------------------------------------------

bool KuiTongDiaryVN::init() {
    if (!SmallDialog::init("\\ui\\tong\\tongdiary\\diarybox.spr", {})) return false;
    m_text = AddField(
        {.name = "new_announcement", .middle = {151.5f, 67}, .size = {293, 88}, .longest = 128, .fontSize = 14});
    AddAnswers({-70, 12}, {70, 12},
               {"\\ui\\tong\\tongdiary\\btn_save.spr", "\\ui\\tong\\tongdiary\\btn_close.spr", true});
    return true;
}

bool KuiTongDiaryVN::Confirm() {
    const std::string& text = m_text->text();
    // The check comes before the conversion to TCVN3, which needs well-formed input. Nothing is
    // sent for an empty text.
    if (text.empty() || !ServerTextNormalize::IsValidUtf8(text)) return false;
    ClientPlayer().m_Tong.ApplyChangeAnnounce(translateUTF8ToTCVN3(text));
    return true;
}

// --- The order of the members ----------------------------------------------------------------------------------------

bool KuiTongSearchVN::init(OnSort onSort) {
    using enum TongMemberSort;
    // The values are the server's sort numbers: 5, 1 and 0. Level being 0, a choice of 0 is a real
    // one.
    static constexpr ChoiceRow::Choice kSorts[] = {
        {"\\ui\\tong\\tongsearch\\position.spr", int(Role)},
        {"\\ui\\tong\\tongsearch\\point.spr", int(Money)},
        {"\\ui\\tong\\tongsearch\\level.spr", int(Level)},
    };
    if (!SmallDialog::init("\\ui\\tong\\tongsearch\\searchbox.spr", {})) return false;
    m_onSort = std::move(onSort);
    const float middle = frameSize().width / 2;
    AddRow(m_sorts.Make(kSorts), {middle, kChoicesY}, kChoicesGap);
    AddAnswerRow({middle + kAnswersShift, kAnswersY}, kAnswersGap);
    // Confirm reads the choice without testing for one, so something must be chosen from the
    // start.
    m_sorts.Choose(int(Level));
    return true;
}

bool KuiTongSearchVN::Confirm() {
    m_onSort(TongMemberSort(*m_sorts.Chosen()));
    return true;
}
