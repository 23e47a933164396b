#pragma once

#include "engine/node/Layer.h"
#include "game/hud/SkillStateTable.h"

#include <vector>

struct KStateNode;
namespace engine {
class Menu;
}

/// The buff strip: an icon and the time left for each state skill on the own character, right of and below the strip's position.
/// A tap on an icon opens its description, a touch elsewhere closes it.
class KuiStateSkillControlVN : public engine::Layer {
public:
    static KuiStateSkillControlVN* create_(int npc);
    bool init(int npc);

    void setNpcIndex(int npc) { m_npc = npc; }  ///< nothing changes while it is no character's
    void setLayerVisible(bool visible);         ///< it shows again by itself with the next change of a state

    void update(engine::Seconds) override { refreshStateIcons(); }
    void refreshStateIcons();

    void showStateSkillDesc(const engine::Node& icon);  ///< its tag is the skill
    void removeStateSkillDesc();
    bool touchBegan(const engine::Touch&) override;

private:
    /// What is to be seen of a state.
    struct Shown {
        int skillId, level, seconds;
        bool operator==(const Shown&) const = default;
    };
    bool IsListed(const KStateNode& state) const;
    engine::Node* IconOf(const KStateNode& state);
    void Rebuild();

    SkillStateTable m_table;
    int m_npc = 0;
    std::vector<Shown> m_shown, m_present;  ///< the second is kept for its memory only

    engine::Node *m_holder = nullptr, *m_times = nullptr;
    engine::Menu* m_icons = nullptr;
    engine::Weak<engine::Node> m_popup;  ///< a child of the game scene
};
