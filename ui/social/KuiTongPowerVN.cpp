/*
 * Edits one member's rights through switches. The window opens without knowing them;
 * UpdateMemberPower stores the set that arrives and turns the switches to match. From then on
 * valueChanged alters one right in the stored set and sends the whole of it.
 */
#include "ui/social/KuiTongPowerVN.h"

#include "core/player/KPlayer.h"
#include "engine/widget/Switch.h"
#include "scene/draw/Kgetinidata.h"
#include "ui/common/Captions.h"

using namespace engine;

static constexpr std::string_view kFrame = "\\ui\\tong\\tongpower\\powerbox.spr",
                                  kClose = "\\ui\\tong\\tongpower\\btn_close.spr", kSwitch = "\\ui\\common\\switch.spr";

// The right to the guild's money has no switch: it goes back to the server as it came.
static constexpr struct {
    TongRight right;
    std::string_view key;
    Vec2 place;
} kRights[] = {
    {TongRight::Diary, "Guild_Diary", {45, 160}},
    {TongRight::Kick, "Label_Kick", {224, 160}},
    {TongRight::SwitchSide, "Guild_Switch_Side", {45, 117}},
    {TongRight::ChangeName, "Label_Change_Name", {45, 74}},
    {TongRight::AppointDismiss, "Guild_Appoint_Dismiss", {224, 74}},
};

bool KuiTongPowerVN::init(uint32_t memberId) {
    if (!SmallDialog::init(kFrame, {}, Claims::Everything)) return false;
    m_memberId = memberId;
    const auto picture = [](int frame) { return _getinidata.findinidata_one(kSwitch, frame); };
    for (const auto& row : kRights) {
        Switch* const toggle = Switch::create({});
        toggle->setTextures(picture(0), picture(1), picture(2), picture(3));
        toggle->setPosition(row.place);
        // The right is captured by value, so each switch keeps reporting its own after the loop
        // has moved on.
        toggle->onChange([this, right = row.right](Switch&, bool on) { valueChanged(right, on); });
        frame().add(toggle, 6, row.key);
        m_switches.emplace_back(row.right, toggle);
        // The caption starts at the switch's right edge and 8 lower: a switch 60 wide at {45, 160}
        // puts it at {105, 152}.
        AddCaption(frame(), {.place = row.place + Vec2{toggle->contentSize().width, -8},
                             .size = 13,
                             .text = KeyText(row.key),
                             .anchor = Caption::kLowerLeft});
    }
    AddCloseButton(kClose, {frameSize().width / 2, 27});
    return true;
}

void KuiTongPowerVN::UpdateMemberPower(uint32_t memberId, const TongRightFlags& rights) {
    // An answer may belong to a member whose dialog was open earlier, and must not be taken for
    // this one's rights.
    if (memberId != m_memberId) return;
    m_rights = rights;
    for (const auto& [right, toggle] : m_switches) toggle->setOn(rights[right]);
}

void KuiTongPowerVN::valueChanged(TongRight right, bool on) {
    // Until the rights have come there is no full set to send. Sending one built from blanks would
    // also change the rights that the player didn't touch.
    if (!m_rights) return;
    (*m_rights)[right] = on;
    ClientPlayer().m_Tong.ApplyPower(m_memberId, *m_rights);
}
