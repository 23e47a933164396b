#include "ui/role/KuiSkilldescVN.h"

#include "base/ClientState.h"
#include "base/text/RichTags.h"
#include "core/shell/KCoreShell.h"
#include "engine/app/App.h"
#include "ui/common/ZqLegacyRichBitmapText.h"
#include "ui/role/SkillActions.h"
#include "ui/role/SkillTexts.h"
#include "widgets/ZqActionButton.h"

using namespace engine;

static constexpr float kWidth = 250, kEmptyHeight = 200, kBlockGap = 1, kTopMargin = 10;
static constexpr Color kPanelColor{0, 30, 19, 180};

KuiSkilldescVN* KuiSkilldescVN::create(const SkillReference& skill, OnClose onClose, bool withExperience) {
    return make<KuiSkilldescVN>(skill, std::move(onClose), withExperience);
}

bool KuiSkilldescVN::init(const SkillReference& skill, OnClose onClose, bool withExperience) {
    if (!GameWindow::init(PlainFrame(kPanelColor, {kWidth, kEmptyHeight}), {}, std::move(onClose))) return false;
    frame().setName("skill-description");
    frame().setAnchor({0, 0});
    if (g_pCoreShell) addDialogData(skill, withExperience);
    return true;
}

void KuiSkilldescVN::addDialogData(const SkillReference& skill, bool withExperience) {
    using namespace ServerTextNormalize;
    const std::vector<SkillTextBlock> blocks = DescribeSkill(skill, withExperience);
    if (blocks.empty()) return;

    float height = 0;
    for (auto block = blocks.rbegin(); block != blocks.rend(); ++block) {
        auto* const text = ZqLegacyRichBitmapText::create(ToTcvn3RichText(block->text, ZqSourceEncoding::Utf8),
                                                          static_cast<int>(_FontSize) - 2, {kWidth, 0}, block->color);
        if (!text) continue;
        text->setPosition({0, height});
        frame().add(text);
        height += text->contentSize().height + kBlockGap;
    }
    frame().setContentSize({kWidth, height + kBlockGap});
    PlaceBeside(skill);
    AddActions(skill);
}

void KuiSkilldescVN::PlaceBeside(const SkillReference& skill) {
    const Rect& visible = screen().visible;
    const float height = frameSize().height, shift = skill.IsShortcut() ? skill.shortcutShift : 0;
    const bool fits = skill.icon.bottom() + shift + height + visible.bottom() <= visible.size.height;
    PlaceFrame({skill.icon.left() - kWidth, fits ? skill.icon.bottom() : visible.top() - height - kTopMargin - shift});
}

void KuiSkilldescVN::AddActions(const SkillReference& skill) {
    for (const SkillActions::Action& action : SkillActions::OfferedFor(skill)) {
        auto* const button =
            ZqActionButton::CreateForLegacyPath(action.sprite, [perform = action.perform](MenuItem&) { perform(); });
        if (AddButton(button, {})) button->setName(std::string(action.sprite.substr(action.sprite.rfind('\\') + 1)));
    }
    ZqActionButton::DockTooltipMenu(&menu(), &frame());
}

bool KuiSkilldescVN::touchBegan(const Touch&) {
    buttonCallBackFunc();
    return true;
}
