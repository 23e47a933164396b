// The lists that fields and buttons open, and what a choice in each does.

#include "ui/assistant/AutoLayout.h"
#include "ui/assistant/AutoTags.h"
#include "ui/assistant/DisplayName.h"
#include "ui/assistant/KuiAutoPlayVN.h"
#include "ui/assistant/MedicineDropdown.h"
#include "ui/assistant/NearbyNames.h"
#include "ui/assistant/Picker.h"
#include "ui/assistant/SkillDropdown.h"
#include "ui/assistant/SkillSlots.h"

using namespace engine;

static constexpr float kNamesWidth = 515, kPartyNamesWidth = 400;
static constexpr char kNoPlayerNearby[] = "Không có nhân vật gần đây";

void KuiAutoPlayVN::ruAutoSkillSelectCallback(int slot, const Node& sender) {
    commitAutoDraftToCore(false);
    ToggleSkillDropdown(*Content(), sender, slot, [this, slot](int skill) {
        commitAutoDraftToCore(false);
        ruAutoSetSkillIdForSlot(slot, skill);
        rebuildRuAutoContent();
    });
}

void KuiAutoPlayVN::ShowMedicines(AutoItemKind kind, const Node& sender) {
    if (!Content()) return;
    ToggleMedicineDropdown(*Content(), sender, m_core.Settings().Support, kind,
                           [this, kind](const ZqRuAutoMedicineEntry& entry) {
                               commitAutoDraftToCore(false);
                               ZqRuAutoApplyMedicineEntry(m_core.Settings().Support, kind, entry);
                               m_core.NotifySettingsChanged();
                               rebuildRuAutoContent();
                           });
}

// --- Pickers ---------------------------------------------------------------------------------------------------------

void KuiAutoPlayVN::ShowPicker(const Node& sender, const AutoChoices& choices,
                               const std::function<void(int)>& onChoice) {
    if (!Content()) return;
    ZqRuAutoShowPicker(*Content(), sender, choices, [this, onChoice](int row) {
        commitAutoDraftToCore(false);
        onChoice(row);
    });
}

void KuiAutoPlayVN::ShowPickTypes(const Node& sender) {
    const AutoSection field("Control.Loot.PickType");
    AutoChoices choices{.current = m_core.Settings().Pick.PickAllType, .width = field.Float("W", 665)};
    for (const char* const key : {"Option0", "Option1", "Option2", "Option3"})
        choices.texts.push_back(field.Text(key, 127));
    ShowPicker(sender, choices, [this](int type) {
        m_core.Settings().Pick.PickAllType = type;
        m_core.Settings().Pick.PickAll = true;
        SaveAndRebuild();
    });
}

static AutoChoices NameChoices(const std::vector<std::string>& names, std::string_view current,
                               std::string (*shown)(std::string_view), float width, const char* emptyText) {
    AutoChoices choices{.width = width, .emptyText = emptyText};
    for (const std::string& name : names) {
        if (name == current) choices.current = static_cast<int>(choices.texts.size());
        choices.texts.push_back(shown(name));
    }
    return choices;
}

void KuiAutoPlayVN::ShowNpcs(const Node& sender) {
    const std::vector<std::string> names = NearbyNpcNames();
    const std::string& current = m_core.Settings().RU.Npc.NpcName;
    AutoChoices choices =
        NameChoices(names, current, ZqRuAutoNormalizeDisplayName, kNamesWidth, "Không có NPC gần đây");
    if (!current.empty()) choices.texts.push_back("Bỏ chọn NPC");
    ShowPicker(sender, choices, [this, names](int row) {
        m_core.Settings().RU.Npc.NpcName = row < std::ssize(names) ? names[row] : "";
        SaveAndRebuild();
    });
}

void KuiAutoPlayVN::ShowPlayersToFollow(const Node& sender) {
    const std::vector<std::string> names = NearbyPlayerNames();
    ShowPicker(sender,
               NameChoices(names, m_core.Settings().RU.Support.FollowName, AutoPlayerDisplayName, kNamesWidth,
                           kNoPlayerNearby),
               [this, names](int row) {
                   m_core.Settings().RU.Support.FollowName = names[row];
                   SaveAndRebuild();
               });
}

void KuiAutoPlayVN::ShowPlayersForParty(const Node& sender) {
    if (const EditBox* const box = m_edits.Box(kPartyNameInput); box && box->isOpen()) return;
    const std::vector<std::string> names = NearbyPlayerNames(), &stored = m_core.Settings().RU.Support.PartyNames;
    ShowPicker(sender,
               NameChoices(names, stored.empty() ? "" : stored.front(), AutoPlayerDisplayName, kPartyNamesWidth,
                           kNoPlayerNearby),
               [this, names](int row) { m_edits.ShowName(kPartyNameInput, names[row]); });
}

void KuiAutoPlayVN::OpenPartyNameBox() {
    if (Content()) Content()->removeChild(AutoTag::Picker);
    if (EditBox* const box = m_edits.Box(kPartyNameInput); box && box->isEnabled()) box->open();
}
