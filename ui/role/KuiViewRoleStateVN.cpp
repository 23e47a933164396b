/*
 * Shows another player's sheet as it is at opening; nothing here asks the core again later. init
 * picks the frame by the character's sex, then adds portrait, figures and equipment in one go.
 * Texts and figures come from the core by the player's id, while the sex and the tong are read
 * from the character itself, if it is known. The boxes stay in m_equipBoxes for touchBegan, which
 * opens the tooltip of the touched piece.
 */
#include "ui/role/KuiViewRoleStateVN.h"

#include "base/text/NameFold.h"
#include "base/text/PlayerName.h"
#include "base/text/Translate.h"
#include "core/npc/KNpc.h"
#include "core/shell/GameDataKind.h"
#include "core/shell/KCoreShell.h"
#include "engine/text/NumberLabel.h"
#include "ui/common/Captions.h"
#include "ui/item/KuiItemdescVN.h"

#include <algorithm>

using namespace engine;
using namespace TextColor;

namespace {

constexpr std::string_view kFrame = "\\ui\\rolestate\\viewrolestate.spr", kClose = "\\ui\\common\\btn_close_4.spr",
                           kPortrait = "avatar/0.png", kFigureFont = "fonts/number_16_w.fnt";
// Frames of the one sprite kFrame.
constexpr int kManFrame = 0, kWomanFrame = 1;
constexpr float kScale = 0.8f, kBoxesBelowTop = 55, kCloseAboveBottom = 17;

// clang-format off
constexpr EquipBox ViewEquipSlotTable[] = {
    // slot key     cells   x    y
    { 0, "Cap",      2, 2,  84,  92},
    { 4, "Cloth",    2, 3,  84, 174},
    { 5, "Sash",     2, 1,  84, 292},
    { 1, "Weapon",   2, 4, 196, 200},
    { 9, "Shoes",    2, 2, 196, 349},
    { 3, "Bangle",   1, 2,  11, 191},
    { 2, "Necklace", 2, 1, 196, 151},
    { 6, "Ring1",    1, 1,  11, 269},
    { 7, "Ring2",    1, 1,  11, 309},
    { 8, "Pendant",  1, 2,  11, 352},
    {10, "Horse",    2, 3,  84, 348},
    {11, "Mask",     1, 1,  11, 148},
    {12, "Mantle",   1, 1,  11, 427},
    {13, "Signet",   1, 1, 191, 427},
    {14, "Shipin",   1, 1, 235, 427},
};

// Heights count from the frame's middle.
constexpr Size kLine{155, 25};
// The texts are empty here and filled in by UpdateBaseData, which finds the captions by these
// names; a name has to be changed in both places.
constexpr Caption kCaptions[] = {
    {"view-name",    { 9, 214}, 14, kGreen,  "", Caption::kLowerLeft, kLine},
    {"view-rank",    { 9, 193}, 14, kYellow, "", Caption::kLowerLeft, kLine},
    {"view-tong",    { 9, 172}, 14, kYellow, "", Caption::kLowerLeft, kLine},
    {"view-rebirth", { 9, 151}, 14, kGreen,  "", Caption::kLowerLeft, kLine},
    {"view-ranking", {61, 107}, 14, kGreen,  "", Caption::kLowerLeft},
};
// In a frame 500 high, the figure at 131 stands at 131 + 250 = 381.
constexpr Vec2 kPortraitCorner{179, 158}, kPkValue{61, 131}, kUnfilled{248, 131}, kFortune{248, 108};
// clang-format on

std::string PlainName(std::string_view name) { return PlayerNameToUtf8(ServerTextNormalize::StripColorTags(name)); }

}  // namespace

KuiViewRoleStateVN* KuiViewRoleStateVN::create(const KUiPlayerItem& player, OnClose onClose) {
    return make<KuiViewRoleStateVN>(player, std::move(onClose));
}

bool KuiViewRoleStateVN::init(const KUiPlayerItem& player, OnClose onClose) {
    // The index is tested before it is used on Npc. Without a character the sheet takes the man's
    // frame and its tong line stays empty.
    const KNpc* const character = IsNpcIndex(player.npcIndex) ? &Npc[player.npcIndex] : nullptr;
    const bool isWoman = character && character->m_nTemplateRow == kFemalePlayerRow;
    Sprite* const picture = SprPicture(kFrame, isWoman ? kWomanFrame : kManFrame);
    // The core is required here, because the steps below use it untested.
    if (!g_pCoreShell || !GameWindow::init(picture, {.scale = kScale}, std::move(onClose))) return false;
    setName("viewed player");

    AddPortrait();
    AddCloseButton(kClose, {frameSize().width / 2, kCloseAboveBottom});
    UpdateBaseData(player.id, character);
    // The boxes count from the frame's left edge, unlike those of the own sheet, which count from
    // its middle.
    m_equipBoxes.emplace(frame(), EquipBoxes::Layout{.boxes = ViewEquipSlotTable,
                                                     .origin = {0, frameSize().height - kBoxesBelowTop},
                                                     .cellShift = {2, 2}});
    // The request names no player, unlike the one for the base data, so it gives whatever
    // equipment the core holds as the viewed one.
    m_equipBoxes->Show(g_pCoreShell->GetGameData(GameDataKind::ViewedPlayerEquipment{}));
    return true;
}

void KuiViewRoleStateVN::AddPortrait() {
    Sprite* const portrait = Sprite::create(kPortrait);
    // A missing portrait doesn't keep the sheet from opening.
    if (!portrait) return;
    portrait->setAnchor({0, 0});
    portrait->setPosition(kPortraitCorner + Vec2{0, frameSize().height / 2});
    frame().add(portrait, 1, 1);
}

void KuiViewRoleStateVN::UpdateBaseData(uint32_t playerId, const KNpc* character) {
    const KUiRoleBaseData role = g_pCoreShell->GetGameData(GameDataKind::NpcBaseInfo{playerId});
    CaptionTable captions;
    // The captions have to be added before they can be filled by name.
    captions.AddTo(frame(), kCaptions, {0, frameSize().height / 2});
    captions["view-name"].Show(PlainName(role.name));
    captions["view-rank"].Show(translate(role.rankText));
    // The cast makes the comparison signed; a figure below 0 leaves the line empty.
    if (character && int(character->m_nTongFigure) >= 0)
        captions["view-tong"].Show(PlainName(character->m_szTongDisplay));
    captions["view-rebirth"].Show(role.rebirthCount);
    // A negative position is shown as 0.
    captions["view-ranking"].Show(std::max(role.rankingPosition, 0));
    AddFigure("view-pk", kPkValue, role.pkValue);
    AddFigure("view-unfilled", kUnfilled, 0);  // the core has no figure for this line
    AddFigure("view-fortune", kFortune, role.fortune);
}

// Places count from the frame's left edge and middle height, as those of the captions do. If the
// label can't be made, the figure is left out.
void KuiViewRoleStateVN::AddFigure(std::string_view name, Vec2 place, int figure) {
    NumberLabel* const label = NumberLabel::create(std::to_string(figure), kFigureFont);
    if (!label) return;
    label->setColor(kGreen);
    label->setPosition(place + Vec2{0, frameSize().height / 2});
    frame().add(label, 1, name);
}

bool KuiViewRoleStateVN::touchBegan(const Touch& touch) {
    // The piece is chosen when the finger comes down, not when it lifts as on the own sheet. A
    // touch beside the pieces opens nothing but is taken all the same.
    if (const auto piece = m_equipBoxes->Select(touch.point)) OpenItemTooltip(*this, *piece);
    return true;
}
