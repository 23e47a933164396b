#pragma once

#include "core/npc/NpcRef.h"
#include "engine/node/Node.h"

#include <string>
#include <string_view>

class KgameWorldVN;
class KObj;
class KuiNpcTargetInfoVN;
class LegacyBitmapLabel;

namespace ZqPickupCaption {

/// What is written under the pick-up button, in TCVN3: 16 bytes at most. Without a name it is `count` taels, or just an item.
std::string Text(std::string_view name, int count);

}  // namespace ZqPickupCaption

/// Whom the talk button would address and what the pick-up button would take, each named under its button; and the frame of
/// the own character's target.
class Captions {
public:
    explicit Captions(KgameWorldVN& scene);
    ~Captions();

    void AddLabels();

    // --- The talk button ---
    /// Looks around five times a second, at once with `force` or when the chosen one hides. 0: nobody.
    int updateNearbyTalkNpc(engine::Seconds dt, bool force);

    // --- The pick-up button, which shows only while there is something to take ---
    struct Loot {
        int object = 0;  ///< 0: none
        int id = 0;      ///< the server's
        bool operator==(const Loot&) const = default;
    };
    void updatePickItemName();
    Loot PickCandidate() const { return m_loot; }

    // --- The target frame: for monsters and hostile players ---
    void updateTargetInfo();
    void showTargetInfo(int npc);  ///< for anybody but a person to talk to, unless a frame is open
    void hideTargetInfo();
    bool isTargetInfoOpen() const;

private:
    bool KeepsTalkNpc() const;
    void ChooseTalkNpc();
    void PlaceTalkLabel();

    int FindLoot() const;
    void NameLoot(const KObj& loot);
    void PlacePickLabel();

    KgameWorldVN& m_scene;
    LegacyBitmapLabel *m_talkLabel = nullptr, *m_pickLabel = nullptr;  ///< the scene holds them

    NpcRef m_talkNpc;
    std::string m_talkName;  ///< from which the caption was made
    engine::Seconds m_untilSearch{};

    Loot m_loot;
    std::string m_lootName;  ///< with the amount, from which the caption was made
    int m_lootAmount = -1;

    engine::Weak<KuiNpcTargetInfoVN> m_targetFrame;
    NpcRef m_framedNpc;
};
