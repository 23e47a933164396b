#include "ui/social/ButtonPopup.h"

#include "engine/app/App.h"
#include "ui/common/Buttons.h"

#include <algorithm>

using namespace engine;

static constexpr Size kPanelSize{90, 80};

bool ButtonPopup::init(Vec2 corner) {
    if (!Layer::init()) return false;
    add(m_panel = Node::create());
    m_panel->setContentSize(kPanelSize);
    m_panel->setPosition(corner);
    m_panel->add(m_choices = Menu::create());
    setTouch(TouchMode::OneByOne);
    return true;
}

bool ButtonPopup::AddChoice(std::string_view spritePath, std::function<void()> action) {
    MenuItem* const button = WindowButton(spritePath, [this, action = std::move(action)] {
        action();
        remove();
    });
    m_choices->add(button);
    return button != nullptr;
}

void ButtonPopup::ArrangeChoices(float gap) {
    if (m_choices->children().empty()) return;
    const Size button = m_choices->children().front()->contentSize();
    m_choices->alignColumn(gap);
    m_choices->setPosition(button.width / 2, 2 * button.height);
}

void ButtonPopup::RemoveChoices() { m_choices->removeChildren(); }

void ButtonPopup::onEnter() {
    const Rect& visible = screen().visible;
    Vec2 shift;
    for (const Node* const choice : m_choices->children()) {
        const Rect bounds = choice->worldBounds();
        shift = {std::min(shift.x, visible.right() - bounds.right()), std::min(shift.y, visible.top() - bounds.top())};
    }
    m_panel->setPosition(toLocal(m_panel->worldBounds().origin + shift));
}

bool ButtonPopup::touchBegan(const Touch& touch) {
    if (m_panel->hit(touch.point)) return true;
    once("close", {}, [this] { remove(); });
    return false;
}
