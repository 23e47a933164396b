/*
 * Lays out the guild buttons and decides which may be pressed. A function's number is at once its
 * index in the picture table, its cell in the grid and its slot in m_buttons, so the table must
 * keep the order of TongFunction. AddTo creates the buttons once; EnableFor runs MayPress for each
 * whenever the standing changes.
 */
#include "ui/social/TongButtons.h"

#include "ui/common/Buttons.h"
#include "ui/common/GameWindow.h"

using namespace engine;

// clang-format off
static constexpr std::string_view kPictures[kTongFunctions] = {
    "master",     "kick",   "appoint",  "renboy", "rengirl", "renmy",
    "switchside", {},       "decwar",   {},       {},        "savemoney",
    {},           "betray", "giverole", "diary",  "search",  "onoff",
};
// clang-format on
static constexpr int kColumns = 6;
static constexpr Vec2 kFirstCorner{4, 102}, kApart{125, -30};

bool MayPress(TongFunction function, const TongStanding& standing) {
    using enum TongFigure;
    using enum TongFunction;
    const auto& [figure, rights, ownGuildShown, selected] = standing;
    if (figure < Member || figure > Master) return false;
    const bool isMaster = figure == Master;
    // With another guild on show, declaring war is the one thing left, and only for a master. With
    // the own guild on show, that function falls to the default below and is refused.
    if (!ownGuildShown) return function == DeclareWar && isMaster;

    // A master needs no flag, and a plain member gets nothing even if a flag is set; for the ranks
    // between, the flag decides.
    const auto may = [&](TongRight right) { return isMaster || (standing.figure != Member && standing.rights[right]); };
    // The selected member must rank strictly lower, so nobody acts on an equal or on himself
    // through this test.
    const bool isBelow = selected && selected->figure >= Member && selected->figure < figure;
    const bool isOfficer = selected && selected->figure >= Manager && selected->memberId != 0;
    switch (function) {
        case HandOver: return isMaster && isBelow;
        case Kick: return may(TongRight::Kick) && isBelow;
        case Appoint: return may(TongRight::AppointDismiss) && isBelow;
        // A master may title any selected officer, even of his own rank; others only one below
        // them.
        case OwnTitle: return may(TongRight::ChangeName) && isOfficer && (isMaster || isBelow);
        case Rights: return isMaster && isOfficer && isBelow;
        case MenTitle:
        case WomenTitle: return isMaster;
        case Camp: return may(TongRight::SwitchSide);
        case Announcement: return may(TongRight::Diary);
        // Ranks above Manager can't leave.
        case Leave: return figure <= Manager;
        case Deposit:
        case Sort:
        case OnlineFilter: return true;
        default: return false;
    }
}

void TongButtons::AddTo(GameWindow& window, const std::function<void(TongFunction)>& onPress) {
    for (int index = 0; index < kTongFunctions; index++) {
        // A function without a picture leaves its cell empty, so the later buttons keep their
        // places.
        if (kPictures[index].empty()) continue;
        MenuItem* const button =
            SprButton("\\ui\\tong\\button\\" + std::string(kPictures[index]) + ".spr",
                      [=](MenuItem&) { onPress(TongFunction{index}); }, {.normal = 0, .pressed = 1, .disabled = 1});
        if (!button) continue;
        button->setAnchor({0, 0});
        // Index 8 falls in row 1, column 2, so its corner is {4 + 250, 102 - 30} = {254, 72}.
        const int row = index / kColumns, column = index % kColumns;
        m_buttons[index] = window.AddButton(button, kFirstCorner + Vec2{kApart.x * column, kApart.y * row});
    }
}

void TongButtons::EnableFor(const TongStanding& standing) {
    for (int index = 0; index < kTongFunctions; index++)
        if (m_buttons[index]) m_buttons[index]->setEnabled(MayPress(TongFunction{index}, standing));
}
