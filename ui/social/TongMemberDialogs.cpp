/*
 * Asks the questions that concern single members, or all ordinary members of one sex: kicking,
 * handing over, titles and posts. Each init stores whom the request is about and builds the
 * controls; Confirm, run later, sends the request from those stored fields and the control's
 * state. The choice of a post rests on a shared base dialog, which lays out the buttons and
 * decides from the player's own figure whether the highest is offered.
 */
#include "ui/social/TongMemberDialogs.h"

#include "base/text/PlayerName.h"
#include "base/text/Translate.h"
#include "base/text/ZqTextEncoding.h"
#include "core/player/KPlayer.h"
#include "core/shell/KCoreShell.h"
#include "engine/widget/EditBox.h"
#include "ui/common/Captions.h"

using namespace engine;

static constexpr Vec2 kConfirmAt{-32, 17}, kCancelAt{34, 17};

// --- Kicking and handing over ----------------------------------------------------------------------------------------

bool KuiTongMemberChangeVN::init(TongMemberActionKind action, const KTongMemberItem& member) {
    if (!SmallDialog::init("\\ui\\tong\\tongmemberchange\\memberchangebox.spr", {})) return false;
    // The request is complete here, and Confirm sends it unchanged. The action is the only thing
    // in it that tells a kick from a handover.
    m_request = {action, member.name, member.figure, member.listIndex};
    const auto [width, height] = frameSize();
    const bool kicks = action == TongMemberActionKind::Kick;
    // Only a kick gets a title picture. For a handover the pointer is null and the frame stays as
    // it is.
    if (Node* const title = kicks ? SprPicture("\\ui\\tong\\tongmemberchange\\title_kick.spr") : nullptr) {
        title->setPosition({width / 2, height - 14});
        frame().add(title, 1, "title_kick");
    }
    AddCaption(frame(), {.name = "member",
                         .place = {width / 2, 32},
                         .text = PlayerNameToUtf8(member.name),
                         .box = {120, 50},
                         .encoding = LegacyBitmapLabel::Encoding::Utf8});
    AddAnswers(kConfirmAt, kCancelAt);
    return true;
}

bool KuiTongMemberChangeVN::Confirm() {
    if (g_pCoreShell) g_pCoreShell->TongOperation(m_request);
    return true;
}

// --- Titles ----------------------------------------------------------------------------------------------------------

bool KuiTongNameVN::init(Bearer bearer) {
    if (!SmallDialog::init("\\ui\\tong\\tongchangetitle\\changetitlebox.spr", {})) return false;
    // For ordinary members the id is no member's: 0 stands for the men and 1 for the women.
    // Confirm sends it in the same place as an officer's id.
    m_bearer = bearer;
    m_title = AddField({.name = "new_title",
                        .middle = {72, 56},
                        .size = {120, 20},
                        .longest = 64,
                        .placeholderKey = "G_TEXT_INPUT_MSG"});
    AddAnswers(kConfirmAt, kCancelAt);
    return true;
}

bool KuiTongNameVN::Confirm() {
    constexpr size_t kLongest = 8;
    // The limit counts TCVN3 bytes, not those of the typed UTF-8. "Trưởng" takes 9 bytes in UTF-8
    // but 6 in TCVN3, and so passes.
    const size_t letters = ZqTextEncoding::Utf8ToTcvn3(m_title->text()).size();
    if (letters == 0 || letters > kLongest) return Refuse("G_NEW_PLAYER_INVALID_MIN");
    const std::string title = translateUTF8ToTCVN3(m_title->text());
    // The converted title can be longer than the count above: 8 letters and a blank make 9, and
    // nothing is sent.
    if (title.size() > kLongest) return false;  // the blank that it has gained counts too
    ClientPlayer().m_Tong.ApplyLinuxTongChangeJobCall(m_bearer.memberId, m_bearer.figure, title);
    return true;
}

// --- Posts -----------------------------------------------------------------------------------------------------------

bool TongPostDialog::init(std::string_view framePath, std::span<const ChoiceRow::Choice, 3> highestFirst,
                          std::string_view name, int chosen) {
    constexpr Vec2 kLowestPost{39, -29}, kPostsApart{72, 0}, kAnswer{60, -60};  // from the frame's middle
    if (!SmallDialog::init(framePath, {})) return false;
    AddCaption(frame(), {.name = "member",
                         .place = {80, 89},
                         .size = 12,
                         .color = TextColor::kGreen,
                         .text = PlayerNameToUtf8(name),
                         .anchor = Caption::kLowerLeft,
                         .encoding = LegacyBitmapLabel::Encoding::Utf8});

    const Vec2 middle{frameSize().width / 2, frameSize().height / 2};
    const bool isMaster = ClientPlayer().m_Tong.m_nFigure == TongFigure::Master;
    // Dropping the first entry is what hides the highest post from all but the master, so callers
    // must list the posts from the highest down.
    const std::vector<MenuItem*> buttons = m_posts.Make(highestFirst.subspan(isMaster ? 0 : 1));
    // Counts down to 0, so the last button is always at the same spot. Three buttons get 2, 1, 0
    // and x offsets of -105, -33 and 39; two get 1, 0 and so -33 and 39.
    for (float above = buttons.size(); MenuItem * button : buttons)
        AddButton(button, middle + kLowestPost - kPostsApart * --above);
    m_posts.Choose(chosen);
    AddAnswers({-kAnswer.x, middle.y + kAnswer.y}, {kAnswer.x, middle.y + kAnswer.y});
    return true;
}

bool KuiTongPositionVN::init(const KTongMemberItem& member, const KClientTongInfo& guild) {
    // Highest first, as the base dialog needs it. The values are the figures' own numbers, which
    // Confirm also uses as indices.
    static constexpr ChoiceRow::Choice kFigures[] = {
        {"\\ui\\tong\\tongposition\\elder.spr", int(TongFigure::Director)},
        {"\\ui\\tong\\tongposition\\captain.spr", int(TongFigure::Manager)},
        {"\\ui\\tong\\tongposition\\student.spr", int(TongFigure::Member)},
    };
    // A copy, because the list that the member comes from may change before Confirm runs.
    m_member = member;
    // The order must follow the figures' numbers: member 0, manager 1, director 2.
    m_seatsTaken = {guild.memberCount, guild.managerCount, guild.directorCount};
    return TongPostDialog::init("\\ui\\tong\\tongposition\\chucvu.spr", kFigures, member.name, int(member.figure));
}

bool KuiTongPositionVN::Confirm() {
    constexpr int kAnySeat = 0;  // his row in the whole list is no seat of his figure, and seats are not sent
    // The count passed is that of the new figure. Choosing captain in a guild with 4 managers
    // reads index 1 and passes 4.
    if (const auto figure = m_posts.Chosen())
        ClientPlayer().m_Tong.ApplyInstate(m_member.figure, kAnySeat, TongFigure{*figure}, m_seatsTaken[*figure],
                                           m_member.name);
    return true;
}
