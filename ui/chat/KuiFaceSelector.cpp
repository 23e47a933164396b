/*
 * Lays out the emoticons of a list file in a grid above the foot of the screen and reports the
 * index of the one touched. A pick leaves the panel open; touchBegan closes it.
 */
#include "ui/chat/KuiFaceSelector.h"

#include "base/common/Formatter.h"
#include "base/data/KIniFile.h"
#include "base/text/Literals.h"
#include "core/shell/KCoreShell.h"
#include "engine/app/App.h"
#include "scene/draw/KuiShowSprite.h"
#include "ui/common/InlinePicture.h"

#include <algorithm>

using namespace engine;

static constexpr Size kSize{412, 234};
static constexpr int kInARow = 16, kMostEmoticons = 1000;
static constexpr float kCell = 26, kAboveFoot = 120;

KuiFaceSelector* KuiFaceSelector::create_(Node& button, OnPick onPick) {
    return make<KuiFaceSelector>(button, std::move(onPick));
}

bool KuiFaceSelector::init(Node& button, OnPick onPick) {
    if (!GameWindow::init(PlainFrame({0, 0, 0, 125}, kSize), {.dragBy = DragBy::Frame, .returnsHome = false}))
        return false;
    m_button = &button;
    frame().setName("emoticons");
    PlaceFrame({screen().visible.center().x, screen().visible.bottom() + kAboveFoot + kSize.height / 2});
    // Without the core shell the panel still opens, but empty.
    if (g_pCoreShell) addDialogData(onPick);
    return true;
}

void KuiFaceSelector::addDialogData(const OnPick& onPick) {
    KIniFile list;
    list.Load(Gbk("\\Ui\\表情大全.ini"));
    // A count of zero or less adds nothing, and one above 1000 is cut.
    const int count = std::min(list.GetInteger("List", "Count"), kMostEmoticons);
    for (int i = 0; i < count; i++) {
        // The callback outlives this call, so it keeps its own copy of onPick.
        const auto closeShowSpritePad = [onPick, i](Node* touched) {
            if (touched) onPick(i);
        };
        // For i = 17 the sprite is "18", in the second column of the second row at 26, 26, and a
        // touch reports 17.
        frame().add(KuiShowSprite::create(InlinePicture::EmoticonPath(FormatText("%02d", i + 1)),
                                          kCell * float(i % kInARow), kCell * float(i / kInARow), closeShowSpritePad,
                                          {.touchTest = true}));
    }
}

bool KuiFaceSelector::touchBegan(const Touch& touch) {
    if (GameWindow::touchBegan(touch)) return true;
    // The button's own touch must not close the panel here, or the opener would find it gone and
    // could open it anew.
    if (!m_button || !m_button->hit(touch.point)) closePopLayer();
    return false;
}
