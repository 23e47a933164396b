/*
 * Replaces the labels of the plain description by rich text and adds the skill's action buttons.
 * The base class calls addDialogData from its init, when the frame is ready. The blocks are shown
 * before the buttons are docked, because showing them gives the frame its final size.
 */
#include "ui/role/KuiSkilldescVN.h"

#include "base/ClientState.h"
#include "base/text/RichTags.h"
#include "ui/common/ZqLegacyRichBitmapText.h"
#include "ui/role/SkillActions.h"
#include "widgets/ZqActionButton.h"

using namespace engine;

KuiSkilldescVN* KuiSkilldescVN::create(const SkillReference& skill, OnClose onClose, bool withExperience) {
    return make<KuiSkilldescVN>(skill, std::move(onClose), withExperience);
}

void KuiSkilldescVN::addDialogData(const SkillReference& skill, bool withExperience) {
    using namespace ServerTextNormalize;
    std::vector<Node*> blocks;
    // A part for which no block can be made is left out, and the others close up.
    for (const auto& [text, color] : DescribeSkill(skill, withExperience))
        if (Node* const block = ZqLegacyRichBitmapText::create(ToTcvn3RichText(text, ZqSourceEncoding::Utf8),
                                                               static_cast<int>(_FontSize) - 2, {kWidth, 0}, color))
            blocks.push_back(block);
    ShowBlocks(blocks, skill);
    if (!blocks.empty()) AddActions(skill);
}

void KuiSkilldescVN::AddActions(const SkillReference& skill) {
    for (const SkillActions::Action& action : SkillActions::OfferedFor(skill)) {
        // The closure keeps its own copy of what to do, since the action is gone when the button
        // is tapped.
        auto* const button =
            ZqActionButton::CreateForLegacyPath(action.sprite, [perform = action.perform](MenuItem&) { perform(); });
        // The name is what follows the last backslash. Without one, rfind gives npos, and adding 1
        // wraps to 0, so the whole path is taken.
        if (AddButton(button, {})) button->setName(std::string(action.sprite.substr(action.sprite.rfind('\\') + 1)));
    }
    ZqActionButton::DockTooltipMenu(&menu(), &frame());
}
