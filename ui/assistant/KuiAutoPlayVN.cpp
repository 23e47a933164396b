#include "ui/assistant/KuiAutoPlayVN.h"

#include "base/common/KStrBase.h"
#include "engine/app/App.h"
#include "ui/assistant/AutoLayout.h"
#include "ui/assistant/AutoSkin.h"
#include "ui/assistant/AutoTags.h"
#include "ui/assistant/MedicineGoods.h"

#include <algorithm>

using namespace engine;

static float PanelScale() {
    constexpr float kSmallest = 0.1f;
    const Size room = screen().size;
    const float fit =
        std::min({(room.width - kAutoMain.Float("MarginX")) / kAutoPanelSize.width,
                  (room.height - kAutoMain.Float("MarginY")) / kAutoPanelSize.height, kAutoMain.Float("MaxScale")});
    return std::max(fit * kAutoMain.Float("PanelScaleFactor"), kSmallest);
}

KuiAutoPlayVN* KuiAutoPlayVN::create(OnClose onClose) { return make<KuiAutoPlayVN>(std::move(onClose)); }

bool KuiAutoPlayVN::init(OnClose onClose) {
    if (!AutoLayoutIsValid()) return false;
    g_ruAutoPanelScale = PanelScale();
    Sprite* const panel = Sprite::create(AutoUiTexture(g_StrLower(kAutoMain.Text("MainSpr"))));
    if (!GameWindow::init(panel, {.scale = g_ruAutoPanelScale}, std::move(onClose))) return false;
    panel->setContentSize(kAutoPanelSize);

    m_legacy.Load();
    m_nCurrentPage = kAutoUi.Int("DefaultPage");
    addRuAutoDialogData();
    every("ru-auto-status", 200ms, [this](Seconds) {
        if (isVisible()) updateRuAutoStatusLabel();
    });
    return true;
}

void KuiAutoPlayVN::_removeDelegate(bool show) {
    if (!show) CloseDialog(AutoTag::ResetDialog);
    setTouch(show ? TouchMode::OneByOne : TouchMode::None);
    const Size room = screen().size;
    PlaceFrame({room.width * (show ? 0.5f : 2.f), room.height / 2});
}

void KuiAutoPlayVN::onExit() {
    m_core.StoreSettings();
    GameWindow::onExit();
}

bool KuiAutoPlayVN::touchBegan(const Touch& touch) {
    m_drag.Begin(frame(), touch);
    return frame().hit(touch.point);
}

bool KuiAutoPlayVN::ruSyncInputsToCore() {
    AutoSettings& settings = m_core.Settings();
    const AutoSettings before = settings;
    m_edits.ReadInto(settings);
    for (const AutoItemKind kind : {AutoItemKind::Life, AutoItemKind::Mana})
        ZqRuAutoRematchMedicine(settings.Support, kind);
    return settings != before;
}

void KuiAutoPlayVN::commitAutoDraftToCore(bool save) {
    const bool changed = ruSyncInputsToCore();
    if (save)
        m_core.SaveSettings();
    else if (changed)
        m_core.NotifySettingsChanged();
}
