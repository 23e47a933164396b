// Nothing calls these yet.

#include "ui/role/unopened/KuiSortSkill.h"

#include "core/npc/skill/KSkillManager.h"
#include "core/shell/GameDataKind.h"
#include "core/shell/KCoreShell.h"
#include "engine/app/App.h"
#include "game/KgameWorldVN.h"
#include "game/skills/SkillButtons.h"
#include "ui/common/Buttons.h"
#include "ui/role/KuiSkilldesc.h"

using namespace engine;

// Added to the middle of the lower screen edge: with a visible right edge of 960 and a bottom of
// 0, the frame is placed at (585, 100).
static constexpr Vec2 kFromLowerMiddle{105, 100};
static constexpr int kIconsInARow = 3, kDescriptionTag = 1001;

/// Empty for what is no skill.
static std::string_view IconOf(int id) {
    // Unlike its namesake in SkillActions, this does not exchange a basic attack for the weapon's
    // skill.
    const ISkill* const skill = IsSkillId(id) ? g_SkillManager.GetSkill(id, 1) : nullptr;
    return skill ? skill->getIconPath() : std::string_view();
}

KuiSortSkill* KuiSortSkill::createLeft(OnClose onClose) { return make<KuiSortSkill>(true, std::move(onClose)); }
KuiSortSkill* KuiSortSkill::createRight(OnClose onClose) { return make<KuiSortSkill>(false, std::move(onClose)); }

bool KuiSortSkill::init(bool isLeft, OnClose onClose) {
    if (!GameWindow::init(Node::create(), {}, std::move(onClose))) return false;
    m_isLeft = isLeft;
    setCurPosition(Vec2{screen().visible.right() / 2, screen().visible.bottom()} + kFromLowerMiddle);
    // Icons exist only if both were there, which is why skillCallback uses the game world without
    // asking again.
    if (g_pCoreShell && g_GameWorld) addDialogData();
    return true;
}

/// The rows grow upward.
void KuiSortSkill::addDialogData() {
    using namespace GameDataKind;
    Vec2 middle;
    Size size;
    int count = 0;
    for (const KUiSkillData& skill :
         m_isLeft ? g_pCoreShell->GetGameData(LeftSkillList{}) : g_pCoreShell->GetGameData(RightSkillList{})) {
        // The callback holds its own copy of the record, so it does not depend on the list after
        // the loop.
        MenuItem* const icon =
            SprButton(IconOf(skill.obj.id), [this, skill](MenuItem& item) { skillCallback(skill, item); },
                      {.normal = 0, .pressed = 0, .disabled = -1});
        // A button that could not be added takes no cell, so the rows have no gaps.
        if (!AddButton(icon, middle)) continue;
        icon->setName("skill " + std::to_string(skill.obj.id));
        size = icon->contentSize();
        // With icons of 40 by 40 the first three stand at x 0, 40 and 80; the third makes count
        // divisible by 3, so the fourth starts at (0, 40). Each step uses the size of the icon
        // just added.
        middle = ++count % kIconsInARow ? middle + Vec2{size.width, 0} : Vec2{0, middle.y + size.height};
    }

    m_mask = Sprite::create("sel_mask.png");
    if (!m_mask) return;
    // The mark takes the size of the last icon added, and so expects the icons to be alike.
    m_mask->setContentSize(size);
    m_mask->setVisible(false);
    frame().add(m_mask, 100, "chosen skill");
}

void KuiSortSkill::skillCallback(const KUiSkillData& skill, const Node& icon) {
    const int id = skill.obj.id;
    const SkillReference described{.kind = UiObjKind::SkillShortcut,
                                   .id = id,
                                   .level = skill.level,
                                   .icon = {icon.position(), icon.contentSize()},
                                   .shortcutShift = frame().position().y};
    // The former description goes first, so that there is one at a time under this tag.
    frame().removeChild(kDescriptionTag);
    frame().add(KuiSkilldesc::create(described, {}, false), 2, kDescriptionTag);
    if (m_mask) {
        m_mask->setPosition(icon.position());
        m_mask->setVisible(true);
    }
    if (m_isLeft)
        g_GameWorld->skills().setattackSprInfo(id, int(skill.obj.kind), IconOf(id), true);
    else
        g_GameWorld->skills().setaauxiliaryskillInfo(id, int(skill.obj.kind), IconOf(id), false);
}

bool KuiSortSkill::touchBegan(const Touch&) {
    // Touches on an icon go to its button; one that arrives here missed them all.
    buttonCallBackFunc();
    return true;
}
