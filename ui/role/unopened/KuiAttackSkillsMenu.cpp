// Nothing calls these yet.

#include "ui/role/unopened/KuiAttackSkillsMenu.h"

#include "engine/node/Action.h"
#include "engine/node/Clip.h"
#include "game/hud/MapPictures.h"

using namespace engine;

static constexpr float kSide = 360;

KuiAttackSkillsMenu* KuiAttackSkillsMenu::create(OnClose onClose) {
    return make<KuiAttackSkillsMenu>(std::move(onClose));
}

bool KuiAttackSkillsMenu::init(OnClose onClose) {
    Sprite* const mask = Sprite::create("mask.png");
    // The mask comes first because the frame takes its size from it.
    if (!mask || !GameWindow::init(PlainFrame({0, 0, 0, 125}, mask->contentSize()),
                                   {.dragBy = DragBy::Frame, .returnsHome = false}, std::move(onClose)))
        return false;
    addDialogData(*mask);
    return true;
}

void KuiAttackSkillsMenu::addDialogData(Sprite& mask) {
    // Without the picture the window still opens, with an empty frame, and m_map stays null for
    // touchBegan to check.
    m_map = Sprite::create(ensureMapTexture(maxMapPicPath, _nbPicMapType));
    if (!m_map) return;
    Clip* const clip = Clip::create({kSide, kSide});
    mask.setAnchor({0, 0});
    clip->setShape(&mask);
    // Flush left and centred in height: a frame 400 high puts the clip at 20.
    clip->setPosition(0, (frameSize().height - kSide) / 2);
    frame().add(clip, 0, 1);
    m_map->setPosition(kSide / 2, kSide / 2);
    clip->add(m_map, 0, "clipped map");
}

bool KuiAttackSkillsMenu::touchBegan(const Touch& touch) {
    // The clip is tested, not the picture, so parts of the map that are cut off do not react.
    if (m_map && m_map->parent()->hit(touch.point)) {
        // Ends the pulse of an earlier touch, or two fades would run on one picture.
        m_map->stopActions();
        m_map->run(forever(sequence({fadeTo(0.5s, 88), fadeTo(1s, 255)})));
    }
    return GameWindow::touchBegan(touch);
}
