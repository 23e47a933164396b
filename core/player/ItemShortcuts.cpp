// The kinds of item that the player has pinned to the quick-use bar. They are kept in a file for each character.

#include "base/ZqCharacterProfile.h"
#include "base/data/KIniFile.h"
#include "base/file/Path.h"
#include "core/FreshAtStart.h"
#include "core/item/KItem.h"
#include "core/player/KPlayer.h"
#include "core/ports/GameWorldPort.h"

#include <charconv>

namespace {
struct Profile {
    std::string path;  ///< empty: none is loaded
    std::string nameUtf8;
};
}  // namespace

static Profile l_profile;
static const FreshAtStart l_fresh(l_profile);

static constexpr char kSection[] = "Shortcuts";

static std::string SlotKey(int slot) { return "Slot" + std::to_string(slot + 1); }
static bool IsSlot(int slot) { return slot >= 0 && slot < KPlayer::kItemShortcuts; }

// 0 for all that is not a 32-bit number in digits.
static uint32_t ReadNameId(std::string_view text) {
    constexpr size_t kLongestValue = 15;
    text = text.substr(0, kLongestValue);
    uint32_t id = 0;
    const auto [end, error] = std::from_chars(text.data(), text.data() + text.size(), id);
    return error == std::errc() && end == text.data() + text.size() ? id : 0;
}

static void SaveItemShortcutProfile(const KPlayer& player) {
    KIniFile ini;
    ini.WriteString("Character", "NameUtf8", l_profile.nameUtf8);
    for (int slot = 0; IsSlot(slot); slot++)
        ini.WriteString(kSection, SlotKey(slot), std::to_string(player.m_ItemShortcuts[slot]));
    ZqCharacterProfile::SaveIniAtomically(ini, l_profile.path);
}

static void Pin(KPlayer& player, int slot, uint32_t nameId) {
    if (!IsSlot(slot)) return;
    player.m_ItemShortcuts[slot] = nameId;
    if (player.GetPlayerIndex() == ClientPlayerIndex) SaveItemShortcutProfile(player);
    g_pGameWorld->UpdateItemImmediacyBox();
}

bool KPlayer::CanBindItemRef(int item) {
    constexpr auto kNeverUsed = static_cast<ItemGenre>(3);
    if (!IsItemIndex(item)) return false;
    const KItem& pinned = Item[item];
    if (pinned.m_Genre >= ItemGenre::Fusion) return false;
    if (pinned.m_Width == 1 && pinned.m_Height == 1) return true;
    if (pinned.IsEquipment() || pinned.m_Genre == kNeverUsed) return false;
    return pinned.m_Genre == ItemGenre::TownPortal || pinned.m_QuickUse != 0;
}

void KPlayer::ApplyCreateItemRef(int item, int slot) {
    if (!CanBindItemRef(item)) return;
    if (const uint32_t nameId = g_FileName2Id(Item[item].m_Name)) Pin(*this, slot, nameId);
}

void KPlayer::LoadItemShortcutProfile(std::string_view path, std::string_view nameUtf8) {
    if (m_nPlayerIndex != ClientPlayerIndex) return;
    l_profile = {std::string(path), std::string(nameUtf8)};
    KIniFile ini;
    ZqCharacterProfile::LoadIni(ini, path);  // without the file all are empty
    for (int slot = 0; IsSlot(slot); slot++) m_ItemShortcuts[slot] = ReadNameId(ini.GetString(kSection, SlotKey(slot)));
    g_pGameWorld->UpdateItemImmediacyBox();
}

void KPlayer::ClearItemShortcutProfile() {
    if (m_nPlayerIndex != ClientPlayerIndex) return;
    l_profile = {};
    m_ItemShortcuts = {};
}

// --- Nothing calls these yet -----------------------------------------------------------------------------------------

void KPlayer::ApplyRemoveItemRef(int slot) { Pin(*this, slot, 0); }
