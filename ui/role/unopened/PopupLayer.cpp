// Nothing calls these yet.

#include "ui/role/unopened/PopupLayer.h"

#include "base/ClientState.h"
#include "core/npc/skill/KSkillManager.h"
#include "core/shell/GameDataKind.h"
#include "core/shell/KCoreShell.h"
#include "engine/app/App.h"
#include "engine/node/NineSlice.h"
#include "engine/text/Label.h"
#include "engine/widget/Menu.h"
#include "scene/draw/Kgetinidata.h"
#include "ui/common/GameWindow.h"

#include <ranges>

using namespace engine;

static constexpr float kTitleBelowTop = 35, kCaptionSize = 20;

static Vec2 Middle() { return Rect{{}, screen().size}.center(); }

PopupLayer* PopupLayer::create(std::string_view background, bool fromSprite) {
    return make<PopupLayer>(background, fromSprite);
}

bool PopupLayer::init(std::string_view background, bool fromSprite, std::string_view font) {
    m_background = fromSprite ? SprPicture(background) : Sprite::create(background);
    if (!m_background || !Layer::init()) return false;
    m_font = font;
    setContentSize({});
    m_background->setPosition(Middle());
    add(m_background, -1, "background");
    add(m_menu = Menu::create());
    return true;
}

Label* PopupLayer::AddLabel(std::string_view text, float fontSize, std::string_view name) {
    removeChild(name);
    Label* const label = Label::create(text, m_font, fontSize);
    label->setPosition(Middle());
    add(label, 0, name);
    return label;
}

void PopupLayer::setTitle(std::string_view text, float fontSize) { m_title = AddLabel(text, fontSize, "title"); }

void PopupLayer::setContentText(std::string_view text, float fontSize, float padding, float topPadding) {
    m_text = AddLabel(text, fontSize, "text");
    m_padding = {2 * padding, topPadding};
}

void PopupLayer::addButton(std::string_view normalFile, std::string_view pressedFile, std::string_view caption,
                           int tag) {
    MenuItem* const button = MenuItem::create(normalFile, pressedFile, "", [this](MenuItem& item) {
        m_callback(item);
        remove();
    });
    Label* const label = Label::create(caption, "", kCaptionSize);
    label->setColor({0, 0, 0});
    label->setPosition(Rect{{}, button->contentSize()}.center());
    button->add(label);
    button->setPosition(Middle());
    m_menu->add(button, 0, tag);
}

void PopupLayer::onEnter() {
    Layer::onEnter();
    setPosition({});
    Size size = m_background->contentSize();
    if (contentSize() != Size{}) {
        Node* const stretched = NineSlice::create(m_background->texture());
        stretched->setContentSize(size = contentSize());
        stretched->setPosition(Middle());
        add(stretched, -1, "stretched background");
        m_background->setVisible(false);
    }
    if (m_title) m_title->setPosition(Middle() + Vec2{0, size.height / 2 - kTitleBelowTop});
    if (m_text) m_text->setBox({size.width - m_padding.width, size.height - m_padding.height});
}

uiskill* uiskill::create(std::string_view background, bool fromSprite) { return make<uiskill>(background, fromSprite); }

/// It shows the last of the first skills whose icons load.
bool uiskill::init(std::string_view background, bool fromSprite) {
    constexpr int kSkillsLookedAt = 25;
    if (!g_pCoreShell || !PopupLayer::init(background, fromSprite, _language_FontPath)) return false;
    Sprite* const icon = Sprite::create();
    icon->setAnchor({0, 0});
    icon->setPosition(Middle());
    add(icon, 100, "skill icon");
    const std::vector<KUiSkillData> learned = g_pCoreShell->GetGameData(GameDataKind::SkillList{});
    for (const KUiSkillData& entry : learned | std::views::take(kSkillsLookedAt)) {
        const ISkill* const skill = IsSkillId(entry.obj.id) ? g_SkillManager.GetSkill(entry.obj.id, 1) : nullptr;
        if (!skill) continue;
        Texture* const picture = _getinidata.findinidata_one(skill->getIconPath(), 0);
        if (!picture) break;
        icon->setTexture(picture);
    }
    return true;
}
