/*
 * Stacks the parts of a skill's description in a panel, fits the panel to them and places it
 * beside the icon. init makes the frame and then calls the virtual addDialogData; a derived class
 * can make other blocks there and still leave sizes and places to ShowBlocks.
 */
#include "ui/role/KuiSkilldesc.h"

#include "base/ClientState.h"
#include "base/text/NameFold.h"
#include "core/shell/KCoreShell.h"
#include "engine/app/App.h"
#include "engine/text/Label.h"

#include <ranges>

using namespace engine;

// kEmptyHeight holds until ShowBlocks knows the real height, and stays if there are no blocks.
static constexpr float kEmptyHeight = 200, kBlockGap = 1, kTopMargin = 10;
static constexpr Color kPanelColor{0, 30, 19, 180};

KuiSkilldesc* KuiSkilldesc::create(const SkillReference& skill, OnClose onClose, bool withExperience) {
    return make<KuiSkilldesc>(skill, std::move(onClose), withExperience);
}

bool KuiSkilldesc::init(const SkillReference& skill, OnClose onClose, bool withExperience) {
    if (!GameWindow::init(PlainFrame(kPanelColor, {kWidth, kEmptyHeight}), {}, std::move(onClose))) return false;
    frame().setName("skill-description");
    // Makes the place given in ShowBlocks that of the lower left corner.
    frame().setAnchor({0, 0});
    if (g_pCoreShell) addDialogData(skill, withExperience);
    return true;
}

void KuiSkilldesc::addDialogData(const SkillReference& skill, bool withExperience) {
    std::vector<Node*> labels;
    for (const auto& [text, color] : DescribeSkill(skill, withExperience, SkillTextForm::Plain)) {
        Label* const label =
            Label::create(ServerTextNormalize::StripColorTags(text), _language_FontPath, _FontSize - 2);
        label->setBox({kWidth, 0});
        label->setAlign(Align::Center);
        label->setOutline({0, 0, 0}, 1);
        label->setColor(color);
        label->setAnchor({0, 0});
        labels.push_back(label);
    }
    ShowBlocks(labels, skill);
}

void KuiSkilldesc::ShowBlocks(std::span<Node* const> blocks, const SkillReference& skill) {
    if (blocks.empty()) return;
    float height = 0;
    // Heights grow upwards, so the last block is laid first. With a first block of 20 and a last
    // one of 30, the last lies at 0, the first at 31, and the panel ends up 53 high.
    for (Node* const block : blocks | std::views::reverse) {
        block->setPosition({0, height});
        frame().add(block);
        height += block->contentSize().height + kBlockGap;
    }
    height += kBlockGap;
    frame().setContentSize({kWidth, height});

    const Rect& visible = screen().visible;
    const float shift = skill.IsShortcut() ? skill.shortcutShift : 0;
    // The panel rises from the icon's lower edge if it has room. On a screen from 0 to 720, with
    // the icon at 500, no shift and a height of 300, it would reach 800, so it is hung from the
    // top instead, at 720 - 300 - 10 = 410.
    const bool fits = skill.icon.bottom() + shift + height + visible.bottom() <= visible.size.height;
    PlaceFrame({skill.icon.left() - kWidth, fits ? skill.icon.bottom() : visible.top() - height - kTopMargin - shift});
}

bool KuiSkilldesc::touchBegan(const Touch&) {
    buttonCallBackFunc();
    return true;
}
