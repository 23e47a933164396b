/*
 * Builds a window of skill cells from the core's list and keeps it current. The window's setup
 * creates the labels, the hidden cells and the mask, and fills cells from the list in order; later
 * UpdateSkill() replaces one cell by its position. The cell array is the shared state: touches and
 * plus buttons read the skill stored there, so a visible cell must hold its skill. Points are
 * spent by a request to the core, and the unspent count is read back from the core on every
 * update.
 */
#include "ui/role/KuiskillVN.h"

#include "base/text/Literals.h"
#include "base/text/Translate.h"
#include "core/npc/KNpc.h"
#include "core/npc/skill/KSkillManager.h"
#include "core/player/KPlayer.h"
#include "core/shell/GameDataKind.h"
#include "core/shell/KCoreShell.h"
#include "core/shell/OperationKind.h"
#include "scene/draw/Kgetinidata.h"
#include "ui/common/Buttons.h"
#include "ui/common/Captions.h"
#include "ui/role/KuiSkilldescVN.h"

#include <algorithm>

using namespace engine;

namespace {

constexpr int kColumns = 10, kDescriptionTag = 1000;
constexpr float kIconWidth = 33, kPlusScale = 0.78f, kFontSize = 12;
constexpr Size kPitch{37, 48};
constexpr Color kRaisedLevelColor{78, 124, 255};

/// With what the own character's list knows of it.
SkillReference ReferenceTo(const KUiSkillData& skill) {
    // Id and level come from the argument. Without an own character, or when its list lacks the
    // skill, the enhancement and the added points keep their defaults.
    SkillReference reference{.id = skill.obj.id, .level = skill.level};
    if (const KSkillListItem* const learned = OwnNpc() ? OwnNpc()->m_SkillList.Find(skill.obj.id) : nullptr) {
        reference.enhancement = learned->EnChance;
        reference.addedPoints = learned->AddPoint;
    }
    return reference;
}

/// The core does not list plain attacks: that of the weapon comes last.
std::vector<KUiSkillData> ListedSkills() {
    constexpr int kMelee = 1, kRanged = 2, kBareHanded = 53;
    std::vector<KUiSkillData> skills = g_pCoreShell->GetGameData(GameDataKind::SkillList{});
    const int weapon = ClientPlayer().m_ItemList.GetWeaponType();
    // Weapon type 0 selects skill 1, type 1 selects skill 2, and any other value selects 53.
    const int attack = weapon == 0 ? kMelee : weapon == 1 ? kRanged : kBareHanded;
    // The attack is appended at level 1 unless the core did list it, so it cannot appear twice.
    if (std::ranges::none_of(skills, [attack](const KUiSkillData& skill) { return skill.obj.id == attack; }))
        skills.push_back({{UiObjKind::SkillEntry, attack}, 1});
    return skills;
}

Texture* IconOf(const ISkill& skill) { return _getinidata.findinidata_one(skill.getIconPath(), 0); }

/// Without a picture the icon stays as it is.
void SetPicture(Sprite& icon, Texture* picture) {
    if (!picture) return;
    icon.setTexture(picture);
    // One factor scales both directions to a width of 33: a picture 66 wide gets 0.5. The lower
    // bound of 1 keeps a picture of no width from causing a division by zero.
    icon.setScale(kIconWidth / std::max(icon.contentSize().width, 1.f));
}

int UnspentPoints() { return g_pCoreShell ? g_pCoreShell->GetGameData(GameDataKind::RemainingSkillPoints{}) : 0; }

}  // namespace

KuiskillVN* KuiskillVN::create(OnClose onClose) { return make<KuiskillVN>(std::move(onClose)); }

bool KuiskillVN::init(OnClose onClose) {
    const WindowStyle style{.offset = {0, 30}, .backing = true, .dragBy = DragBy::Frame};
    // The core is tested first because ListedSkills() uses it unchecked while the cells are being
    // filled.
    if (!g_pCoreShell || !GameWindow::init(SprPicture("\\ui\\skill\\skillbox.spr"), style, std::move(onClose)))
        return false;
    addDialogData();
    AddCloseButton("\\ui\\item\\btn_close_big.spr", {frameSize().width / 2, 17});
    // Without updates the points label would keep the provisional number that addSkillPoint()
    // writes.
    setUpdating(true);
    return true;
}

// --- What it shows ---------------------------------------------------------------------------------------------------

void KuiskillVN::addDialogData() {
    m_points = AddCaption(frame(), {.name = "skill-points", .place = {99, 47}, .size = kFontSize});
    m_points->Show(UnspentPoints());
    m_info = AddCaption(frame(), {.name = "skill-info",
                                  .place = {210, 40},
                                  .size = kFontSize,
                                  .color = TextColor::kYellow,
                                  .anchor = Caption::kLowerLeft});

    Texture* const standIn = _getinidata.findinidata_one(Gbk("\\spr\\Ui\\技能图标\\枪法.spr"), 0);
    const std::vector<KUiSkillData> skills = ListedSkills();
    // Cells without a skill are built too, but stay hidden, because UpdateSkill() may fill any
    // position later. Skills beyond the fiftieth get no cell.
    for (int index = 0; index < kCells; index++) {
        AddCell(index, standIn);
        if (index < std::ssize(skills)) Fill(m_cells[index], skills[index]);
    }

    m_mask = Sprite::create("sel_mask.png");
    if (!m_mask) return;
    m_mask->setAnchor({0, 0});
    m_mask->setVisible(false);
    frame().add(m_mask, 100, "skill-mask");
}

/// Hidden until it has a skill.
void KuiskillVN::AddCell(int index, Texture* standIn) {
    // Cells run from left to right, then down. Index 23 is column 3, row 2, so its corner lies at
    // x = 9 + 3 * 37 = 120 and y = height - 75 - 2 * 48 = height - 171.
    const int column = index % kColumns, row = index / kColumns;
    const Vec2 corner{9 + kPitch.width * static_cast<float>(column),
                      frameSize().height - 75 - kPitch.height * static_cast<float>(row)};
    Cell& cell = m_cells[index];

    cell.icon = Sprite::create();
    SetPicture(*cell.icon, standIn);
    cell.icon->setAnchor({0, 0});
    cell.icon->setPosition(corner);
    cell.icon->setVisible(false);
    frame().add(cell.icon, 1, FormatText("skill_%d", index + 1));

    cell.level = AddCaption(frame(), {.name = FormatText("point_%d", index + 1),
                                      .place = corner + Vec2{-1, -16},
                                      .size = kFontSize,
                                      .color = TextColor::kYellow,
                                      .anchor = Caption::kLowerLeft,
                                      .box = {kPitch.width, 16}});
    cell.level->setVisible(false);

    // The handler refers to the cell and reads its id when pressed, so it follows a later change
    // of skill. This relies on m_cells being a fixed array whose elements do not move.
    cell.plus = AddButton(ZqCreatePlusButton([this, &cell] { addSkillPoint(cell.skill.obj.id); }, kPlusScale),
                          corner + Vec2{36, -8});
    if (!cell.plus) return;
    cell.plus->setName(FormatText("plus_%d", index + 1));
    cell.plus->setVisible(false);
}

void KuiskillVN::Fill(Cell& cell, const KUiSkillData& skill) {
    // Level 1 is asked for whatever the player's level, since just the icon is taken from the
    // record. A skill that the manager does not know leaves the cell hidden.
    const ISkill* const known = g_SkillManager.GetSkill(skill.obj.id, 1);
    if (!known) return;
    cell.skill = skill;
    SetPicture(*cell.icon, IconOf(*known));
    cell.icon->setVisible(true);
    cell.level->Show(skill.level);
    // One added point or more gives the level the raised colour.
    cell.level->setColor(ReferenceTo(skill).addedPoints < 1 ? TextColor::kWhite : kRaisedLevelColor);
    cell.level->setVisible(true);
    if (cell.plus) cell.plus->setVisible(true);
}

// Unlike Fill(), this shows the cell even when the manager does not know the skill, then with the
// picture it had before. The level is split into the own and the added part, such as "5+2".
void KuiskillVN::UpdateSkill(const KUiSkillData& skill, int position) {
    // Valid positions are 0 to 49. The test keeps the array access in range and ignores objects
    // that are not skills.
    if (position < 0 || position >= kCells || skill.obj.kind != UiObjKind::SkillEntry) return;
    Cell& cell = m_cells[position];
    cell.skill = skill;
    cell.icon->setVisible(true);
    const SkillReference reference = ReferenceTo(skill);
    cell.level->ShowFormatted("%d+%d", reference.OwnLevels(), reference.AddedLevels());
    cell.level->setVisible(true);

    if (const ISkill* const known = g_SkillManager.GetSkill(skill.obj.id, 1)) SetPicture(*cell.icon, IconOf(*known));
    updateSkillInfoLabel(skill);
}

// An unknown skill leaves the former text standing. The line is composed first and then translated
// as a whole.
void KuiskillVN::updateSkillInfoLabel(const KUiSkillData& skill) {
    if (const ISkill* const known = g_SkillManager.GetSkill(skill.obj.id, 1))
        m_info->Show(translate(FormatText("%s (lv %d)", known->GetSkillName(), skill.level)));
}

void KuiskillVN::update(Seconds) { m_points->Show(UnspentPoints()); }

// --- What the player does --------------------------------------------------------------------------------------------

void KuiskillVN::addSkillPoint(int skill) {
    // An id that fails the check is refused with a message, and no request is sent.
    if (!IsSkillId(skill)) {
        RefuseInBox("Skill_Miss_Upgrade_Error");
    } else if (g_pCoreShell) {
        m_points->Show(UnspentPoints() - 1);  // until the next update
        g_pCoreShell->OperationRequest(OperationKind::AddSkillPoint{skill});
    }
}

bool KuiskillVN::touchBegan(const Touch& touch) {
    // Hidden icons are skipped because their cells hold no skill. The base class gets the touch
    // afterwards in either case, and its answer is the one returned.
    for (const Cell& cell : m_cells)
        if (cell.icon->isVisible() && getRect(*cell.icon).contains(touch.point)) Describe(cell);
    return GameWindow::touchBegan(touch);
}

void KuiskillVN::Describe(const Cell& cell) {
    SkillReference reference = ReferenceTo(cell.skill);
    reference.icon = getRect(*cell.icon);
    if (m_mask) {
        // Mask and icon are both anchored at their lower left corner, so the icon's position fits
        // the mask without an offset.
        m_mask->setPosition(cell.icon->position());
        m_mask->setContentSize(reference.icon.size);
        m_mask->setVisible(true);
    }
    updateSkillInfoLabel(cell.skill);
    OpenDialog(kDescriptionTag, KuiSkilldescVN::create(reference), 2);
}
