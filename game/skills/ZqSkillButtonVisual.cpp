/*
 * Builds the artwork of a skill button as a small tree of nodes. The root is a square of the given
 * size, with the plate at order 0 and the clipped icon at order 1, both placed at its middle. The
 * icon's texture is used twice: as the picture itself and as the source from which the plate's
 * shader takes its tint.
 */
#include "game/skills/ZqSkillButtonVisual.h"

#include "engine/node/Clip.h"
#include "engine/node/Shapes.h"
#include "engine/node/Sprite.h"

#include <algorithm>

using namespace engine;

static constexpr float kIconShare = 0.9f;  // of the plate
static constexpr Color kPlainPlate{32, 76, 67};

/// The plate takes the hue of nine points of the icon, at full brightness, over a dark green.
static constexpr std::string_view kBackplateShader = R"(
    varying vec2 v_texCoord;
    varying vec4 v_color;
    uniform sampler2D u_texture;
    uniform sampler2D u_skill;

    void main() {
        vec3 sum = vec3(0.0);
        for (int row = 1; row <= 3; row++) {
            for (int column = 1; column <= 3; column++) {
                vec4 icon = texture2D(u_skill, vec2(float(column), float(row)) * 0.25);
                sum += icon.rgb * icon.a;
            }
        }
        float peak = max(max(sum.r, sum.g), sum.b);
        vec3 tint = mix(vec3(0.22, 0.28, 0.26), sum / max(peak, 0.01), 0.72);
        vec4 plate = texture2D(u_texture, v_texCoord);
        gl_FragColor = vec4(plate.rgb * tint, plate.a) * v_color;
    }
)";

// The shader samples the icon at 0.25, 0.5 and 0.75 each way, weighted by alpha so that
// transparent points add no colour. Dividing by the largest channel turns a sum of (3, 6, 1.5)
// into (0.5, 1, 0.25). The lower bound of 0.01 avoids a division by zero on a black icon.
Program* ZqSkillButtonVisual::BackplateProgram() {
    return programs().add("zq_skill_button_backplate", kBackplateShader);
}

static Node* Backplate(Texture* icon, float size) {
    auto* const plate = Sprite::create("ui/buttons/skill_backplate.png");
    if (!plate) return nullptr;
    plate->setContentSize({size, size});
    plate->setPosition(size / 2, size / 2);
    if (Program* const program = ZqSkillButtonVisual::BackplateProgram()) {
        plate->setProgram(program);
        plate->setUniform("u_skill", Ref(icon));
    } else {
        // Without the shader the plate cannot follow the icon, so it gets one fixed colour.
        plate->setColor(kPlainPlate);
    }
    return plate;
}

static Node* RoundIcon(Texture* icon, float size) {
    auto* const picture = Sprite::create(icon);
    // The longer side decides, so the icon keeps its proportions. At size 100 an icon of 60 by 45
    // is scaled by 1.5 to 90 by 67.5, and the circle is 90 across.
    picture->setScale(kIconShare * size / std::max(icon->size().width, icon->size().height));
    auto* const circle = Shapes::create();
    circle->circle({}, kIconShare * size / 2, {});

    auto* const holder = Clip::create({});
    holder->setShape(circle);
    holder->setPosition(size / 2, size / 2);
    holder->add(picture, 1);
    return holder;
}

Node* ZqSkillButtonVisual::Create(Texture* icon, float size) {
    // RoundIcon reads the icon's size without a test of its own, so a null icon has to be stopped
    // here.
    if (!icon || size <= 0) return nullptr;
    auto* const root = Node::create();
    root->setName("zq.skill.artwork");
    root->setAnchor({0.5f, 0.5f});
    root->setContentSize({size, size});
    root->add(Backplate(icon, size), 0, "zq.skill.backplate");
    root->add(RoundIcon(icon, size), 1, "zq.skill.icon");
    return root;
}
