// What reaches the game scene from below, passed on to the part that it concerns. These ports are set only while there is one.

#include "game/ScenePlugs.h"

#include "assistant/ScreenPort.h"
#include "core/ports/AssistantPort.h"
#include "core/ports/GameWorldPort.h"
#include "engine/widget/ListView.h"
#include "game/AssistantMirror.h"
#include "game/GameLink.h"
#include "game/KClientCallback.h"
#include "game/KgameWorldVN.h"
#include "game/chat/ChatHistory.h"
#include "game/chat/ChatPanel.h"
#include "game/chat/PendingRequests.h"
#include "game/hud/Hud.h"
#include "game/hud/HudButtons.h"
#include "game/input/HRocker.h"
#include "game/input/WorldTouch.h"
#include "game/input/ZqGameTouch.h"
#include "game/skills/SkillButtons.h"
#include "game/skills/SkillRange.h"
#include "game/windows/CoreEvents.h"
#include "game/windows/Openers.h"
#include "game/windows/WindowRegistry.h"
#include "scene/HudPort.h"
#include "scene/draw/ContainerTools.h"
#include "scene/text/ZqLegacyBitmapText.h"
#include "widgets/GamePort.h"

namespace {

KgameWorldVN& World() { return *g_GameWorld; }
WindowRegistry& Windows() { return World().windows(); }

struct ForCore : GameWorldPort {
    bool Exists() const override { return true; }
    void ServerLeft() override {
        World().requests().ServerLeft();
        Windows().Close({WorldWindowTag::DynamicShop});  // its goods went with that server
    }
    void ccMessageBox_new(std::string_view text, std::string_view title, bool replace, MessageBoxMode mode, int value1,
                          int value2) override {
        World().openers().ccMessageBox_new(text, title, replace, mode, value1, value2);
    }

    // --- World and input ---
    void setIsPaint(bool paints) override { World().link().setIsPaint(paints); }
    void setPadCanMove(int move, bool flag) override { Windows().setPadCanMove(move, flag); }
    void FreeAllSprite() override { ::FreeAllSprite(); }
    void closeMaxMap() override { World().openers().closeMaxMap(); }

    // --- Chat ---
    void NotifyChannelID(std::string_view key, uint32_t channel, int costKind, int kind) override {
        g_pChat->NotifyChannelID(key, channel, costKind, kind);
    }
    void ChannelMessageArrival(uint32_t channel, const ChatLine& line) override {
        World().chat().ChannelMessageArrival(channel, line);
    }
    void LinuxChannelMessageArrival(uint32_t channel, const ChatLine& line) override {
        g_pChat->LinuxChannelMessageArrival(channel, line);
    }
    void PrivateMessageArrival(std::string_view, const ChatLine& line) override {
        World().chat().PrivateMessageArrival(line.sender, line.text, false);
    }
    std::optional<int> MainChatWidth() const override {
        return int(World().chat().history().list(ChatListTag::All).contentSize().width);
    }
    void addmsgmain(const ChatLine& line, int width) override {
        g_pChat->addmsgmain({line.sender, ZqLegacyBitmapText::CanonicalChatTcvn3(line.text)}, width);
    }

    // --- Windows ---
    void upItemDataUi(const KUiObjAtRegion& item, const KUiObjAtRegion& shownAt, ITEM_POSITION place) override {
        Windows().upItemDataUi(item, &shownAt, place);
    }
    bool CheckImmediacyBox(ItemGenre genre, int detail, int particular) const override {
        return Windows().CheckImmediacyBox(genre, detail, particular);
    }
    void UpdateItemDisplay(int item, int count) override { Windows().UpdateItemDisplay(item, count); }
    void UpdateStoreBox() override { Windows().UpdateStoreBox(); }
    void UpdateItemImmediacyBox() override { Windows().UpdateItemImmediacyBox(); }
    void OnFoundryResult(int type, uint32_t value, int code) override { Windows().OnFoundryResult(type, value, code); }
    void upTaskdata(int taskId) override { Windows().upTaskdata(taskId); }

    // --- Skill buttons ---
    void HidePickupButton() override { World().hud().buttons().pick().setVisible(false); }
    int GetAuxiliarySkill(int button) const override { return World().skills().GetAuxiliarySkill(button); }
    void auxiliaryskillCallback(int button) override { World().skills().auxiliaryskillCallback(button); }
    void setSkillNextUseTime(uint32_t frame, int skill) override { World().skills().setSkillNextUseTime(frame, skill); }
};

struct ForWorldView : HudPort {
    void SetPlayerScreenPoint(engine::Vec2 feet) override { World().touch().stick().SetPlayerScreenPoint(feet); }
    void OwnCharacterDrawn() override { World().link().OwnCharacterDrawn(); }
    bool ShowsFightMarker() const override { return g_pAssistant->IsRunning() || World().assistant().IsFighting(); }

    void ShowAttackMarker(int npc) override { World().skillRange().MarkTarget(npc); }
    void HideAttackMarker() override { World().skillRange().marker().setAttackSprVisible(false); }

    void DrawPrimitives_minmap(int, int, const tagRECT& regions, std::string_view picture, bool isDefault) override {
        World().hud().DrawPrimitives_minmap(regions, picture, isDefault);
    }

    engine::Node* CreateBubble(const EncodedText& text, std::string_view name, engine::Vec2 point) override {
        return g_pChat->CreateBubble(text, name, point);
    }
    void ShowBubble(engine::Node& bubble, const EncodedText& text, std::string_view name, engine::Vec2 point) override {
        g_pChat->ShowBubble(bubble, text, name, point);
    }
};

struct ForWidgets : GamePort {
    bool InGame() const override { return true; }
    bool CanOpenUI() const override { return Windows().CanOpenUI(); }
};

struct ForAssistant : ScreenPort {
    bool Exists() const override { return true; }
    bool PlayerSteers() const override { return ZqGameTouch::Controls().stickOwner != nullptr; }

    bool CheckOpenUI(ServiceWindow window) const override { return Windows().CheckOpenUI(WorldWindowTag(window)); }
    void CloseOpenUI(ServiceWindow window) override { Windows().CloseOpenUI(WorldWindowTag(window)); }
    void CloseShopUI() override { Windows().CloseShopUI(); }
};

ForCore l_forCore;
ForWorldView l_forWorldView;
ForWidgets l_forWidgets;
ForAssistant l_forAssistant;

// Ours while they are not plugged in, else those that were there before.
GameWorldPort* l_otherForCore = &l_forCore;
HudPort* l_otherForWorldView = &l_forWorldView;
GamePort* l_otherForWidgets = &l_forWidgets;
ScreenPort* l_otherForAssistant = &l_forAssistant;

void SwapPorts() {
    std::swap(g_pGameWorld, l_otherForCore);
    std::swap(g_pHud, l_otherForWorldView);
    std::swap(g_pGamePort, l_otherForWidgets);
    std::swap(g_pScreen, l_otherForAssistant);
}

}  // namespace

void PlugGameScene() {
    SwapPorts();
    CoreDataChangedCallback = [](const CoreChange& change) { DispatchCoreChange(World(), change); };
}

void UnplugGameScene() {
    SwapPorts();
    CoreDataChangedCallback = nullptr;
}
