#include "game/hud/HudButtons.h"

#include "core/npc/KNpc.h"
#include "core/player/KPlayer.h"
#include "engine/node/Action.h"
#include "game/ButtonClick.h"
#include "game/hud/Hud.h"
#include "game/hud/HudScreen.h"
#include "game/windows/Openers.h"
#include "scene/draw/Kgetinidata.h"
#include "widgets/MenuVN.h"

using namespace engine;

namespace {

using Opens = void (Openers::*)();
using Acts = void (Openers::*)(const Node* sender);

/// A button of the top bars. Its name is that of its picture in "ui/buttons/".
struct BarButton {
    std::string_view name;
    Opens opens;
    bool fitted = true;
};
constexpr Size kBarButtonSize{48, 50};
constexpr BarButton kTopBar1[] = {
    {"role", &Openers::mRoleStatusCallback},  {"items", &Openers::mItemsCallback},
    {"skills", &Openers::mSkillsCallback},    {"task", &Openers::mTaskCallback},
    {"settings", &Openers::mOptionsCallback}, {"shop", &Openers::mQizCallback, false},
};
constexpr BarButton kTopBar2[] = {
    {"friend", &Openers::mFriendCallback},   {"team", &Openers::mTeamCallback},
    {"battle", &Openers::mFactionCallback},  {"bxh", &Openers::mBxhCallback},
    {"chotroi", &Openers::mChotroiCallback},
};

/// How a button looks. One that shows a state has `first` while that is off and `second` while it is on, and the other one
/// while it is pressed.
struct Look {
    std::string_view first, second;
    Size size;
    float scale = 1;
    bool fitted = false;
};
constexpr Look kExpand{"ui/buttons/expand_new.png", "ui/buttons/collapse_new.png", {25, 30}, 1.4f, true};
constexpr Look kCave{"ui/main/mountain.png", "ui/main/mountain.png", {13, 13}, 2};
constexpr Look kWorldMap{"ui/main/search.png", "ui/main/search.png", {13, 13}, 2};
constexpr Look kAttackMode{"ui/buttons/attack.png", "ui/buttons/attack_sel.png", {20, 20}, 1.5f};
constexpr Look kTalk{"ui/buttons/btn_talk_npc.png", "ui/buttons/btn_talk_npc.png", {30, 30}, 1.5f};
constexpr Look kExchange{"ui/buttons/exchange.png", "ui/buttons/exchange_sel.png", {20, 20}, 1.365f};
constexpr Look kMount{"ui/buttons/btn_xuong_ngua.png", "ui/buttons/btn_xuong_ngua.png", {30, 30}, 1.5f, true};
constexpr Look kRun{"ui/buttons/btn_di.png", "ui/buttons/btn_chay.png", {30, 30}, 1.5f, true};
constexpr Look kSit{"ui/buttons/btn_thien.png", "ui/buttons/btn_thien.png", {20, 20}, 2.1f, true};

// These are as large as their pictures.
constexpr std::string_view kAssistantOff = "ui/buttons/btn_auto_normal.png";
constexpr std::string_view kAssistantOn = "ui/buttons/btn_auto_active.png";
constexpr std::string_view kPick = "ui/buttons/btn_pick_item.png";
constexpr std::string_view kGuide = "\\spr\\Ui3\\activityguide\\guidebutton.spr", kMessage = "\\ui\\btn\\mess.spr";

/// Without its picture it still holds its place.
Sprite* Picture(std::string_view file, Size size) {
    auto* const sprite = Sprite::create();
    sprite->setTexture(textures().load(file));
    sprite->setContentSize(size);
    return sprite;
}

void Dress(MenuItem& button, const Look& look, bool on) {
    button.setNormal(Picture(on ? look.second : look.first, look.size));
    button.setPressedNode(Picture(on ? look.first : look.second, look.size));
    if (look.fitted) FitMenuItemImages(button);
}

/// The button's mark is the state that it shows.
void ShowState(MenuItem& button, const Look& look, bool on) {
    if (button.mark() == on) return;
    button.setMark(on);
    Dress(button, look, on);
}

MenuItem* AddButton(Menu& menu, std::string_view name, MenuItem* button, float scale) {
    button->setScale(scale);
    menu.add(button, 0, name);
    return button;
}

MenuItem* AddButton(Menu& menu, std::string_view name, const Look& look, MenuItem::Callback callback) {
    auto* const button = MenuItem::create(look.size, std::move(callback));
    Dress(*button, look, false);
    return AddButton(menu, name, button, look.scale);
}

MenuItem::Callback Calls(KgameWorldVN& scene, Opens opens) {
    return [&scene, opens](MenuItem&) { (scene.openers().*opens)(); };
}
MenuItem::Callback Calls(KgameWorldVN& scene, Acts acts) {
    return [&scene, acts](MenuItem& sender) { (scene.openers().*acts)(&sender); };
}

MenuVN* AddMenu(KgameWorldVN& scene, std::string_view name, Vec2 position) {
    auto* const menu = MenuVN::create();
    menu->setPosition(position);
    scene.add(menu, kHudZ, name);
    return menu;
}

MenuVN* AddBar(KgameWorldVN& scene, std::string_view name, std::span<const BarButton> buttons, Vec2 middle) {
    MenuVN* const bar = AddMenu(scene, name, middle);
    for (const BarButton& button : buttons) {
        const std::string file = "ui/buttons/" + std::string(button.name) + ".png";
        AddButton(*bar, button.name, Look{file, file, kBarButtonSize, 1, button.fitted}, Calls(scene, button.opens));
    }
    bar->alignRow(0);
    return bar;
}

Sprite* SpriteFrame(std::string_view file, int frame) {
    return Sprite::create(_getinidata.findinidata_one(file, frame));
}

}  // namespace

void FitMenuItemImages(MenuItem& item) {
    constexpr float kShare = 2.f / 3;
    const Size size = item.contentSize();
    item.setContentSize(size);  // or it would shrink with its picture
    for (Node* const picture : {item.normal(), item.pressedNode(), item.disabledNode()}) {
        if (!picture) continue;
        const Size shown = picture->contentSize() * kShare;
        picture->setScale(kShare);
        picture->setPosition((size.width - shown.width) / 2, (size.height - shown.height) / 2);
    }
}

// --- Set-up ----------------------------------------------------------------------------------------------------------------

void HudButtons::AddTopBars() {
    const HudScreen s;
    const Vec2 first{s.middle.x + 160 - s.off, s.top - 52 + s.off};
    m_topBar1 = AddBar(m_scene, "top_bar_1", kTopBar1, first);
    m_topBar2 = AddBar(m_scene, "top_bar_2", kTopBar2, first - Vec2{30, 50});
    m_leftMenu = AddMenu(m_scene, "left_menu", {28 - s.off, s.height / 2});
    AddFlash();
}

void HudButtons::AddFlash() {
    for (int i = 0; i < 6; i++) m_gleam.push_back({textures().load("attack/attack_" + std::to_string(i) + ".png")});
    m_flash = Sprite::create();
    m_flash->setScale(0.5f);
    m_scene.add(m_flash, 6, "button_flash");
}

void HudButtons::AddSideButtons(Node& mapSideHolder, Menu& chatMenu) {
    AddMapSideMenu(mapSideHolder);
    AddRightMenu();
    ArrangeBlock();
    AddButton(chatMenu, "sit", kSit, Calls(m_scene, &Openers::mianSitCallback))->setPosition(348, 66);
}

void HudButtons::AddMapSideMenu(Node& holder) {
    const HudScreen s;
    m_mapSideMenu = MenuVN::create();
    m_mapSideMenu->setPosition(s.right - 150, s.top);
    holder.add(m_mapSideMenu, 0, 5);
    AddButton(*m_mapSideMenu, "cave", kCave, Calls(m_scene, &Openers::caveCallback))->setPosition(0, -52);
    AddButton(*m_mapSideMenu, "world_map", kWorldMap, Calls(m_scene, &Openers::maxmapCallBackFunc))
        ->setPosition(0, -84);
}

void HudButtons::AddRightMenu() {
    const HudScreen s;
    m_rightMenu = AddMenu(m_scene, "right_menu", {s.left + s.off, s.bottom - s.off});
    MenuVN& menu = *m_rightMenu;
    const auto calls = [this](auto callback) { return Calls(m_scene, callback); };

    m_expand = AddButton(menu, "expand", kExpand, [this](MenuItem&) { hideItemCallback(); });
    m_expand->setPosition(s.width - 190 - s.off, s.height - 30 + 2 * s.off);

    m_assistant = AddButton(menu, "assistant",
                            MenuItem::create(kAssistantOff, kAssistantOn, "", calls(&Openers::useModelCallback)), 0.8f);
    menu.setLongPressItem(m_assistant, calls(&Openers::autoCallback_));

    m_pick = AddButton(menu, "pick", MenuItem::create(kPick, "", "", calls(&Openers::pickCallback)), 0.5f);
    m_pick->setVisible(false);
    m_mount = AddButton(menu, "mount", kMount, calls(&Openers::mianHorseCallback));
    m_talk = AddButton(menu, "talk", kTalk, calls(&Openers::mSelectNPCCallback));
    if (Sprite* const letter = SpriteFrame(kMessage, 0)) {
        m_message = AddButton(menu, "message",
                              MenuItem::create(letter, nullptr, nullptr, calls(&Openers::mMessageCallback)), 0.6f);
        m_message->setVisible(false);
    }
    m_attackMode = AddButton(menu, "attack_mode", kAttackMode, calls(&Openers::mianPkCallback));
    m_guide = AddButton(menu, "guide",
                        MenuItem::create(SpriteFrame(kGuide, 0), SpriteFrame(kGuide, 1), nullptr,
                                         calls(&Openers::mTongKimRankCallback)),
                        1.2f);
    m_exchange = AddButton(menu, "exchange", kExchange, calls(&Openers::mianExcCallback));
    m_run = AddButton(menu, "run", kRun, calls(&Openers::mianRunCallback));
}

/// Three rows of three, hung from the middle one of the first.
void HudButtons::ArrangeBlock() {
    const HudScreen s;
    const auto between = [](const Node* a, const Node* b) {
        const Size first = a->bounds().size, second = b->bounds().size;
        return Vec2{first.width + second.width, first.height + second.height} * 0.5f;
    };
    const Vec2 start = m_rightMenu->toLocal({s.right - 150, s.top - 152});
    const float columns[] = {start.x - between(m_attackMode, m_guide).x - 8, start.x,
                             start.x + between(m_attackMode, m_assistant).x + 8};
    const float secondRow = start.y - between(m_attackMode, m_talk).y - 10;
    const float rows[] = {start.y, secondRow, secondRow - between(m_talk, m_mount).y};

    MenuItem* const block[3][3] = {
        {m_guide, m_attackMode, m_assistant},
        {m_message, m_talk, m_exchange},
        {m_pick, m_mount, m_run},
    };
    for (int row = 0; row < 3; row++)
        for (int column = 0; column < 3; column++)
            if (block[row][column]) block[row][column]->setPosition(columns[column], rows[row]);
}

// --- In the game -----------------------------------------------------------------------------------------------------------

void HudButtons::setDialogEnble(bool enabled) {
    for (MenuVN* const menu : {m_topBar1, m_leftMenu, m_mapSideMenu, m_rightMenu})
        if (menu) menu->setEnabled(enabled);
}

void HudButtons::SetLeftMenuTouch(bool touch) {
    if (m_leftMenu) m_leftMenu->setTouch(touch);
}

void HudButtons::Refresh() {
    ShowState(*m_run, kRun, ClientPlayer().m_bRun);
    if (const PKState state = ClientPlayer().m_PK.GetNormalPKState();
        state >= PKState::Practice && state <= PKState::Murder)
        ShowState(*m_attackMode, kAttackMode, state != PKState::Practice);
    ShowState(*m_exchange, kExchange, OwnNpc() && OwnNpc()->GetMenuState() == MenuState::TradeOpen);
}

void HudButtons::ShowAssistantRunning(bool running) {
    Sprite* const picture = Sprite::create(running ? kAssistantOn : kAssistantOff);
    if (!picture) return;
    m_assistant->setNormal(picture);
    m_assistant->setPressedNode(nullptr);
}

void HudButtons::ShowMessageButton(bool shown) {
    if (m_message) m_message->setVisible(shown);
}

void HudButtons::hideItemCallback() {
    PlayClick();
    const bool folded = m_topBar1->isVisible();
    m_topBar1->setVisible(!folded);
    m_topBar2->setVisible(!folded);
    ShowState(*m_expand, kExpand, folded);
}

void HudButtons::Flash(const Node& button) {
    m_flash->setPosition(m_scene.toLocal(button.worldBounds().center()));
    Gleam(*m_flash);
}

void HudButtons::Gleam(Sprite& sprite) const {
    sprite.stopActions();
    sprite.setFrame({});  // what it returns to, also when the last gleam was cut short
    sprite.run(animate(m_gleam, 50ms, 1, true));
}
