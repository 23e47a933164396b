// Nothing calls these yet.

#include "game/windows/OldHud.h"

#include "base/ClientState.h"
#include "base/text/CoreStrings.h"
#include "base/text/Translate.h"
#include "core/npc/KNpc.h"
#include "core/player/KPlayer.h"
#include "core/shell/KCoreShell.h"
#include "engine/app/App.h"
#include "engine/node/Sprite.h"
#include "engine/widget/Menu.h"
#include "game/ButtonClick.h"
#include "game/KgameWorldVN.h"
#include "game/hud/Hud.h"
#include "game/ports/DialogPort.h"
#include "game/ports/RolePort.h"
#include "game/ports/StoragePort.h"
#include "game/ports/TradePort.h"
#include "game/windows/Openers.h"
#include "game/windows/WindowKinds.h"
#include "game/windows/WindowRegistry.h"
#include "scene/draw/Kgetinidata.h"

#include <rapidjson/stringbuffer.h>
#include <rapidjson/writer.h>

using namespace engine;
using enum WorldWindowTag;

namespace OldHud {

// --- Switches --------------------------------------------------------------------------------------------------------

static void ShowPicture(MenuItem& button, std::string_view picture) {
    // A picture that yields no sprite leaves the button with the look it had, while the state
    // behind it has already changed.
    if (auto* const sprite = Sprite::create(_getinidata.getpicPath(picture))) button.setNormal(sprite);
}

void mRunModelCallback(MenuItem& button) {
    PlayClick();
    bool& runs = ClientPlayer().m_bRun;
    // The flag lives in the player, not in the button: it is flipped first, and the picture is
    // then chosen from the new value, qiehuan002 while `m_bRun` is true.
    runs = !runs;
    ShowPicture(button, runs ? "\\ui\\main\\qiehuan002.png" : "\\ui\\main\\qiehuan001.png");
}

void menuCallback(MenuItem& button, Node& menu) {
    constexpr float kFromEdge = 184;
    PlayClick();
    menu.setVisible(!menu.isVisible());
    // Only a menu that has just been shown is placed. Its x is worked out afresh from the right
    // edge of the visible area, so with an edge at 1280 it lands at 1096; its y stays as it was.
    if (menu.isVisible()) menu.setPosition(screen().visible.right() - kFromEdge, menu.position().y);
    ShowPicture(button, menu.isVisible() ? "\\ui\\main\\fan1.png" : "\\ui\\main\\fan2.png");
}

void hideTaskCallback(KgameWorldVN& scene, MenuItem& button) {
    PlayClick();
    // The button's mark holds the state here. It is flipped before the tracker and the picture are
    // set from it, so both follow the new value.
    button.setMark(!button.mark());
    scene.windows().Get<TaskTrackerWindow>().setCurVisible(button.mark());
    ShowPicture(button, button.mark() ? "\\ui\\main\\task01.png" : "\\ui\\main\\task02.png");
}

// --- Windows ---------------------------------------------------------------------------------------------------------

void mItemExCallback(KgameWorldVN& scene) {
    WindowRegistry& windows = scene.windows();
    // A partner bag that is already open is left alone: no click sounds, and the inventory is not
    // closed either.
    if (windows.IsOpen(PartnerBag)) return;
    windows.Close({Inventory});
    PlayClick();
    // 0 chooses the grid form and every other value the list form. Both open under the same tag,
    // so the check above covers either of them.
    const auto& make = _ui_store_model != 0 ? g_StorageWindows.listPartnerBag : g_StorageWindows.gridPartnerBag;
    if (Node* const bag = windows.Open(PartnerBag, make)) bag->setZ(kLowWindowZ);
}

void mianSortSillCallback(KgameWorldVN& scene, const Node& button) {
    WindowRegistry& windows = scene.windows();
    // Both choosers go first, whichever button was pressed, so the left and the right one do not
    // stand side by side.
    windows.Close({SkillSortLeft, SkillSort});
    PlayClick();
    // A button with tag 1 opens `SkillSortLeft`; tags such as 0 or 2 open `SkillSort`. The tag is
    // kept because the same window class serves both, and `Get` below needs to know which one is
    // meant.
    const bool left = button.tag() == 1;
    const WorldWindowTag tag = left ? SkillSortLeft : SkillSort;
    windows.Open(tag, left ? g_RoleWindows.leftSkillSort : g_RoleWindows.rightSkillSort);
    const Rect& visible = screen().visible;
    if (__ui_model == 1)
        windows.Get<SkillSortWindow>(tag).setCurPosition({visible.right() - 60, visible.bottom() + 100});
}

/// Empty when nothing does.
static std::string_view WhatHindersUpgrading() {
    constexpr int kExperienceState = 1705, kWarmthState = 1706;
    // The first check that hits decides. With the assistant on and the experience state running,
    // the player is told only about the assistant.
    if (g_pCoreShell->GetAutoplayid(true)) return "UPGRADE_INVALIDE_AUTO_ON";
    if (g_pCoreShell->GetSkillLiveTime(kExperienceState) > 0) return "UPGRADE_INVALIDE_AUTO_EXP";
    if (g_pCoreShell->GetSkillLiveTime(kWarmthState) > 0) return "UPGRADE_INVALIDE_AUTO_WARM";
    return {};
}

void qiangItemCallback(KgameWorldVN& scene) {
    constexpr int kUpgradeScreen = 2;
    // `WhatHindersUpgrading` uses the core without testing it, so this check has to stay ahead of
    // that call.
    if (!g_pCoreShell || nOpenUiState() == OpenUiState::Shop) return;
    PlayClick();
    // The hindrance is looked up before anything is closed, so a refusal leaves the give window
    // and the inventory as they are.
    if (const std::string_view key = WhatHindersUpgrading(); !key.empty())
        return scene.openers().ccMessageBox_new(translate(strCoreInfo[key]));
    // The items have to go back while the give window is still there to return them; the next line
    // closes it.
    scene.windows().Get<GiveWindow>().recoverGiveItemsToInventory();
    scene.windows().Close({Give, Inventory});
    g_pCoreShell->__opensysui(kUpgradeScreen, 1);
}

void playerSellCallback(KgameWorldVN& scene) {
    WindowRegistry& windows = scene.windows();
    if (nOpenUiState() == OpenUiState::Shop || windows.IsOpen(Inventory) || windows.IsOpen(PlayerSell)) return;
    PlayClick();
    windows.Open(PlayerSell, g_TradeWindows.ownStall);
}

// --- Helpers ---------------------------------------------------------------------------------------------------------

bool isPlayerInPKMode(int npc) { return IsNpcIndex(npc) && Npc[npc].IsPlayerKind() && Npc[npc].m_nPKState != 0; }

std::string convertListToJsonString(std::span<const std::string> texts) {
    rapidjson::StringBuffer buffer;
    rapidjson::Writer json(buffer);
    json.StartArray();
    // The length is passed along, so a text with a zero byte inside is written whole. Quotes and
    // backslashes are escaped by the writer, and an empty list gives [].
    for (const std::string& text : texts) json.String(text.data(), rapidjson::SizeType(text.size()));
    json.EndArray();
    // The result is a copy made by size, since the buffer and its memory end with this function.
    return {buffer.GetString(), buffer.GetSize()};
}

}  // namespace OldHud
