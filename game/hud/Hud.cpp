#include "game/hud/Hud.h"

#include "base/ClientState.h"
#include "base/LoginChoices.h"
#include "base/common/KStrBase.h"
#include "base/text/DamagedTexts.h"
#include "core/npc/KNpc.h"
#include "core/player/KPlayer.h"
#include "engine/app/Clock.h"
#include "engine/node/Action.h"
#include "engine/text/NumberLabel.h"
#include "game/chat/ChatBar.h"
#include "game/chat/ChatPanel.h"
#include "game/hud/Captions.h"
#include "game/hud/ExpBar.h"
#include "game/hud/HudButtons.h"
#include "game/hud/HudScreen.h"
#include "game/hud/KuiMinMap.h"
#include "game/hud/KuiStateSkillControlVN.h"
#include "game/hud/KuiTopControlVN.h"
#include "game/hud/MapPictures.h"
#include "game/hud/Statistics.h"
#include "game/input/WorldTouch.h"
#include "game/skills/SkillButtons.h"
#include "game/windows/Openers.h"
#include "game/windows/WorldWindowTag.h"
#include "scene/draw/Kgetinidata.h"
#include "scene/place/KScenePlaceC.h"
#include "scene/text/LegacyBitmapLabel.h"

#include <algorithm>

using namespace engine;

static constexpr Color kGreen{0, 255, 0};
static constexpr int kTopControlTag = static_cast<int>(WorldWindowTag::TopControl);
static constexpr unsigned kAllOfTheMinimap = 7;  // its picture and both kinds of characters

Hud::Hud(KgameWorldVN& scene)
    : m_scene(scene),
      m_buttons(std::make_unique<HudButtons>(scene)),
      m_expBar(std::make_unique<ExpBar>()),
      m_statistics(std::make_unique<Statistics>()) {}

Hud::~Hud() = default;

// --- Set-up ----------------------------------------------------------------------------------------------------------------

void Hud::AddHolders() {
    const HudScreen s;
    const auto addHolder = [this](int z, int tag, Vec2 position) {
        auto* const holder = Node::create();
        holder->setPosition(position);
        m_scene.add(holder, z, tag);
        return holder;
    };
    if (__ui_model == 1) addHolder(5, -1, s.visible.origin);
    addHolder(-5, 7, s.visible.origin);
    m_chatHolder = addHolder(15, 11, {s.left, s.bottom - s.off});
    m_statusHolder = addHolder(kHudZ, 10, {});
    m_mapSideHolder = addHolder(kHudZ, 8, {s.off, s.off});
}

void Hud::AddButtons() {
    m_buttons->AddTopBars();
    m_scene.touch().AddStick();
    m_scene.skills().AddMenu();
}

void Hud::AddStatus() {
    AddHeadPicture();
    AddClock();
    AddAgeBadge();
    AddGainLabels();

    m_buffs = KuiStateSkillControlVN::create_(0);
    m_buffs->setLayerVisible(false);
    m_scene.add(m_buffs, -5, kTopControlTag);

    KIniFile layout;
    layout.Load(DamagedTexts::kMinimapLayout);
    m_minimapWidth = layout.GetInteger("MapRect", "Width");
    g_pPlace->SetMapParam(kAllOfTheMinimap, m_minimapWidth, layout.GetInteger("MapRect", "Height"));
}

void Hud::AddSideButtons() { m_buttons->AddSideButtons(*m_mapSideHolder, m_scene.chat().bar().menu()); }

/// It stays hidden: the target frame has taken over its task.
void Hud::AddHeadPicture() {
    auto* const head = Sprite::create("ui/state/roleheadpic.png");
    if (!head) return;
    const HudScreen s;
    const Size size = head->contentSize();
    head->setAnchor({0, 0});
    head->setVisible(false);
    m_statusHolder->add(head, 0, 1);
    m_statusHolder->setPosition(s.left + 10, s.top - size.height - 10);

    if (auto* const portrait = Sprite::create("ui/selnpc/0-0.png")) {
        portrait->setScale(0.7f);
        portrait->setPosition(size.width / 2, size.height / 2 + s.off);
        head->add(portrait);
    }
    Texture* const strip = _getinidata.findinidata_one(DamagedTexts::kHeadPictureStrip, 0);
    if (!strip) return;
    auto* const field = Sprite::create(strip, {{}, {size.width - 4, strip->size().height}});
    field->setAnchor({0, 0});
    field->setPosition(2, s.off + 2);
    head->add(field, 1, 2);

    m_targetLife = NumberLabel::create("0", "fonts/number_16_w.fnt");
    if (!m_targetLife) return;
    m_targetLife->setPosition(field->bounds().center().x, field->position().y + 7 + s.off);
    m_targetLife->setScale(0.875f);
    head->add(m_targetLife, 2, "target_life");
}

/// With the statistics under it.
void Hud::AddClock() {
    const HudScreen s;
    m_clock = ZqLegacyBitmapText::CreateLabel("Server\n00:00:00", 14);
    m_clock->setAnchor({0, 1});
    m_clock->setColor(kGreen);
    m_clock->setPosition(s.left + 8, s.top - 8);
    m_scene.add(m_clock, 15, "clock");

    m_statistics->label().setPosition(s.left + 8, m_clock->bounds().bottom() - 2);
    m_scene.add(&m_statistics->label(), 25);
}

void Hud::AddAgeBadge() {
    auto* const badge = Sprite::create("ui/18plus.png");
    if (!badge) return;
    const HudScreen s;
    badge->setScale(0.35f);
    badge->setPosition(s.left + 150, s.bottom + 30 - s.off);
    m_scene.add(badge, 13, "age_badge");
}

void Hud::AddGainLabels() {
    for (LegacyBitmapLabel*& label : m_gainLabels) {
        label = ZqLegacyBitmapText::CreateLabel("", _FontSize);
        label->setColor(kGreen);
        label->setVisible(false);
        m_scene.add(label, 15, "exp_gain");
    }
}

void Hud::showRoleView() {
    if (std::exchange(m_topControlTried, true)) return;
    m_topControl = KuiTopControlVN::create_();
    if (!m_topControl) return;
    m_scene.add(m_topControl, kHudZ, kTopControlTag);
    m_topControl->attachSkillStateControl(m_buffs);
}

// --- In each frame ---------------------------------------------------------------------------------------------------------

namespace {

/// Life, mana or stamina as the HUD shows it. Until the current maximum is known, the base one stands in.
struct Pool {
    Pool(int now, int most, int baseMost)
        : maximum(most < 1 && baseMost > 0 ? baseMost : most),
          current(std::max(maximum > 0 ? std::min(now, maximum) : now, 0)) {}

    int maximum, current;
};

Pool LifeOf(const KNpc& npc) { return {npc.m_nCurLife, npc.m_nCurLifeMax, npc.m_nBaseLifeMax}; }

void ShowStatus(KuiTopControlVN& bar, const KNpc& own, const KPlayer& player) {
    const auto show = [&bar](Pool pool, HudStatusKind kind) { bar.upRoleInfo(pool.current, pool.maximum, kind); };
    show(LifeOf(own), HudStatusKind::Life);
    show({own.m_nCurMana, own.m_nCurManaMax, own.m_nBaseManaMax}, HudStatusKind::Mana);
    show({own.m_nCurStamina, own.m_nCurStaminaMax, own.m_nBaseStaminaMax}, HudStatusKind::Stamina);
    bar.upRoleInfo(player.m_nExp, player.m_nNextLevelExp, HudStatusKind::Experience);
    bar.upRoleInfo(own.m_nLevel, 0, HudStatusKind::Level);
    bar.upRoleInfo(player.m_nRankNumber, 0, HudStatusKind::Rank);
}

}  // namespace

void Hud::UpdateStatistics(Seconds dt) { m_statistics->Update(dt); }

void Hud::Refresh() {
    if (const KNpc* const own = OwnNpc()) {
        showRoleView();
        m_buffs->setNpcIndex(OwnNpcIndex());
        m_scene.captions().updateTargetInfo();
        if (const int target = own->m_nAttackTarget; m_targetLife)
            m_targetLife->setText(IsNpcIndex(target) ? std::to_string(LifeOf(Npc[target]).current) : "null");
        RefreshClock();
        if (m_topControl) ShowStatus(*m_topControl, *own, ClientPlayer());
        m_expBar->Show(ClientPlayer().m_nExp, ClientPlayer().m_nNextLevelExp);
    }
    RefreshMinimapCaption();
    m_buttons->Refresh();
}

void Hud::RefreshClock() {
    const std::time_t now = std::chrono::system_clock::to_time_t(engine::clock().wall());
    if (std::exchange(m_shownTime, now) == now) return;
    std::tm local{};
    localtime_r(&now, &local);
    m_clock->setVisible(now > 0);
    m_clock->setText(m_ClientChoices.serverTitle + "\n" + GetFormatedTimeString(local));
}

void Hud::addExpLabel(std::string_view text) {
    LegacyBitmapLabel* const label = m_gainLabels[m_nextGainLabel];
    m_nextGainLabel = (m_nextGainLabel + 1) % m_gainLabels.size();

    const Vec2 middle = screen().visible.center();
    label->setText(UpToZero(text));
    label->setPosition(middle.x, middle.y - 120);
    label->setVisible(true);
    label->stopActions();
    label->run(sequence({moveTo(1s, {middle.x, middle.y - 50}), call([label] { label->setVisible(false); })}));
}

// --- The minimap -----------------------------------------------------------------------------------------------------------

KuiMinMap* Hud::minimap() const { return m_minimap; }

void Hud::PaintMinimap() {
    g_pPlace->PaintMap(WrapSub(static_cast<int>(screen().visible.size.width), m_minimapWidth), 0);
}

void Hud::DrawPrimitives_minmap(const tagRECT& regions, std::string_view picture, bool isDefaultPicture) {
    if (!m_bIsPlayerInGame) return;
    maxMapRc = regions;
    maxMapPicPath = picture;
    _nbPicMapType = isDefaultPicture ? MapPictureKind::File : MapPictureKind::Packed;

    const uint32_t pictureId = mapTextureId(picture);
    if (m_minimap) {
        if (!m_minimap->upDataMap(pictureId)) std::exchange(m_minimap, nullptr)->remove();
    } else if (ensureMapTexture(maxMapPicPath, _nbPicMapType)) {
        AddMinimap(pictureId);
    }
}

void Hud::AddMinimap(uint32_t pictureId) {
    KuiMinMap* const minimap = KuiMinMapVN::create(pictureId, [this] { m_scene.openers().openMaxMap(); });
    if (!minimap) return;
    const HudScreen s;
    minimap->setPosition(s.off, s.off);
    m_scene.add(minimap, 5, static_cast<int>(WorldWindowTag::MiniMap));
    m_minimap = minimap;
    m_captioned.reset();
    RefreshMinimapCaption();
}

void Hud::RefreshMinimapCaption() {
    constexpr int kCellsInCoordinate = 8;
    const SceneFocus focus = g_ScenePlace.GetSceneFocus();
    const std::array<int, 3> place{focus.mapId, focus.point.x / kCellSize / kCellsInCoordinate,
                                   focus.point.y / (2 * kCellSize) / kCellsInCoordinate};
    if (!m_minimap || std::exchange(m_captioned, place) == place) return;
    m_minimap->setMapNameAndPoint(g_ScenePlace.GetSceneNameAndFocus().name,
                                  std::to_string(place[1]) + "/" + std::to_string(place[2]));
}
