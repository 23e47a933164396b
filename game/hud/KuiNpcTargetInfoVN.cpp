/*
 * Keeps a small frame up to date with one character's name, series icon and life. init() builds
 * the nodes, shows the name it was given and starts the updates; from then on update() reads the
 * character's slot in Npc at intervals and passes the values to ShowName, setupNpcSeries and
 * updateHpBar. Each of these remembers what it showed last and returns early when nothing changed,
 * so the looks stay cheap. When the character is gone or a monster's life is below 1, the close
 * callback hands the frame to its owner.
 */
#include "game/hud/KuiNpcTargetInfoVN.h"

#include "base/common/Formatter.h"
#include "base/text/CoreStrings.h"
#include "base/text/NameFold.h"
#include "base/text/NpcNames.h"
#include "core/npc/KNpc.h"
#include "core/npc/ShownName.h"
#include "core/shell/Series.h"
#include "engine/app/App.h"
#include "engine/node/Sprite.h"
#include "scene/draw/OverheadPictures.h"
#include "scene/text/HudText.h"

#include <algorithm>

using namespace engine;

static constexpr float kScale = 0.7f, kIconSize = 66;
static constexpr Size kBar{132, 8};
static constexpr Color kNameColor{255, 220, 0};
static constexpr Seconds kBetweenLooks = 100ms;

// Works on at most 64 bytes: the name is cut before the lookup, so a longer one is searched by its
// first 64 bytes, and a text found in a table is cut again. A name in neither table is shown as it
// came.
std::string resolveTargetDisplayName(std::string_view name) {
    constexpr size_t kLongest = 64;
    name = name.substr(0, kLongest);
    if (name.empty()) return {};
    // An empty entry counts as not found. strCoreInfo wins when both tables know the name.
    if (const std::string& known = strCoreInfo[name].empty() ? strNpcInfo[name] : strCoreInfo[name]; !known.empty())
        name = std::string_view(known).substr(0, kLongest);
    using namespace ServerTextNormalize;
    return StripColorTags(ToTcvn3Bytes(name, ZqSourceEncoding::Tcvn3));
}

KuiNpcTargetInfoVN* KuiNpcTargetInfoVN::create(std::string_view name, int npc, CloseCallback close) {
    return IsNpcIndex(npc) ? make<KuiNpcTargetInfoVN>(name, npc, std::move(close)) : nullptr;
}

bool KuiNpcTargetInfoVN::init(std::string_view name, int npc, CloseCallback close) {
    if (!Layer::init()) return false;
    m_npc = npc;
    m_close = std::move(close);
    // Has to come before ShowName and updateQuelmDisplay, which write to the labels and the icon
    // made here.
    createQuelmView();
    ShowName(name);
    if (isValidTarget()) updateQuelmDisplay();
    setUpdating(true);
    return true;
}

static Sprite* FirstOf(std::string_view file, std::string_view otherFile) {
    Sprite* sprite = Sprite::create(file);
    return sprite ? sprite : Sprite::create(otherFile);
}

void KuiNpcTargetInfoVN::createQuelmView() {
    const Size window = screen().size;
    Node* content = Node::create();
    content->setScale(kScale);
    // The share of the width counts on wide windows, the fixed distance on narrow ones: at 800 the
    // frame starts at 528, at 400 at 245 instead of 264, so it keeps 155 units to the right edge.
    content->setPosition(screen().visible.origin +
                         Vec2{std::min(window.width * 0.66f, window.width - 155), window.height - 177.8f});
    add(content, 1);

    m_fill = FirstOf("ui/statelife.png", "ui/spr/UiToolsControlBar/statelife.png");
    // Places are in the content node's own units, before kScale. The icon starts without a picture
    // and gets one from setupNpcSeries; a part whose picture failed to load is null and is skipped
    // below.
    const struct {
        const char* name;
        Node* node;
        Vec2 anchor, place;
        int z;
    } parts[] = {
        {"targetGround", FirstOf("ui/rolestate00.png", "ui/selnpc/rolestate00.png"), {0, 1}, {0, 54}, 1},
        {"targetFill", m_fill, {0, 0.5f}, {64, 19}, 2},
        {"targetSeries", m_series = Sprite::create(), {0.5f, 0.5f}, {34, 20}, 3},
        {"targetName", m_name = CreateHudText("", kNameColor), {0, 0.5f}, {68, 34}, 4},
        {"targetLife", m_life = CreateHudText("0/0"), {0.5f, 0.5f}, {130, 19}, 4},
    };
    for (const auto& [name, node, anchor, place, z] : parts) {
        if (!node) continue;
        node->setAnchor(anchor);
        node->setPosition(place);
        content->add(node, z, name);
    }
    // m_shownLife is still empty, so this call is not taken for a repeat and brings the fill to
    // zero width.
    updateHpBar(0, 0);
}

// --- Following the character ---

void KuiNpcTargetInfoVN::update(Seconds dt) {
    // The time over the limit is dropped, not carried on: with frames of 30 ms a look comes every
    // 120 ms.
    if ((m_sinceLook += dt) < kBetweenLooks) return;
    m_sinceLook = {};
    if (isValidTarget()) updateQuelmDisplay();
    // Stays last, because the callback may remove this frame.
    autoHideIfInvalid();
}

void KuiNpcTargetInfoVN::autoHideIfInvalid() {
    // Only a Fighter is closed for having no life; a player at 0 keeps the frame. The request
    // repeats at each look until the frame is gone.
    if (!isValidTarget() || (isMonster() && Npc[m_npc].m_nCurLife < 1)) closeCallBackFunc();
}

void KuiNpcTargetInfoVN::updateQuelmDisplay() {
    const KNpc& npc = Npc[m_npc];
    ShowName(ShownName(npc));
    setupNpcSeries(npc.m_cSeries);
    updateHpBar(npc.m_nCurLife, npc.m_nCurLifeMax);
}

// Compares the raw name, so the table lookup and the conversion run only when the character's name
// changes.
void KuiNpcTargetInfoVN::ShowName(std::string_view name) {
    if (name == m_shownName) return;
    m_shownName = name;
    m_name->setText(resolveTargetDisplayName(name));
}

void KuiNpcTargetInfoVN::setupNpcSeries(int series) {
    // The new series is stored before the picture is loaded, so a missing picture is not asked for
    // again at each look; the icon before it stays.
    if (std::exchange(m_shownSeries, series) == series) return;
    Texture* picture = textures().load(getSeriesIconPath(series));
    if (!picture) return;
    m_series->setTexture(picture);
    // The longer side becomes 66 units and the proportions stay: a picture of 132 x 100 is scaled
    // by 0.5.
    m_series->setScale(kIconSize / std::max(picture->size().width, picture->size().height));
}

void KuiNpcTargetInfoVN::updateHpBar(int life, int maximum) {
    if (m_shownLife == std::pair(life, maximum)) return;
    m_shownLife = {life, maximum};
    m_life->setText(maximum > 0 ? t_sprintf("%d/%d", life, maximum) : "0/0");
    if (!m_fill) return;
    // Only the bar is clamped, the text shows the numbers as they are: 250 of 200 reads "250/200"
    // with a full bar. 50 of 200 gives 0.25, which is 33 of the 132 units.
    const float ratio = maximum > 0 ? std::clamp(float(life) / float(maximum), 0.f, 1.f) : 0;
    m_fill->setScale(ratio * kBar.width / m_fill->contentSize().width, kBar.height / m_fill->contentSize().height);
}

// --- Who it shows ---

bool KuiNpcTargetInfoVN::isValidTarget() const { return Npc[m_npc].m_dwServerId != 0; }
bool KuiNpcTargetInfoVN::isMonster() const { return isValidTarget() && Npc[m_npc].m_cKind == NPCKIND::Fighter; }

// --- Nothing calls these yet -----------------------------------------------------------------------------------------

bool KuiNpcTargetInfoVN::isPlayer() const { return isValidTarget() && Npc[m_npc].IsPlayerKind(); }
bool KuiNpcTargetInfoVN::isDialoger() const { return isValidTarget() && Npc[m_npc].m_cKind == NPCKIND::Dialog; }

// Falls back to 0 for both numbers when there is no valid target, and for the first when the
// series is out of range. Series 2 with sex 1 gives "ui/selnpc/2-1.png", with another sex
// "ui/selnpc/2-0.png".
std::string KuiNpcTargetInfoVN::getPortraitPath() const {
    const KNpc& npc = Npc[m_npc];
    const bool known = isValidTarget();
    return t_sprintf("ui/selnpc/%d-%d.png", known && IsSeries(npc.m_cSeries) ? npc.m_cSeries : 0,
                     known && npc.m_cSex == 1);
}
