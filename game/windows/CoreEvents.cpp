/*
 * Routes each change reported by the core to the part of the screen that shows it.
 * DispatchCoreChange drops changes while nisgetinfo is false. Otherwise it visits the variant, and
 * overload resolution picks the On for the type inside. Handlers reach existing windows through
 * the registry, have the openers bring up new ones, or pass the change to the scene's chat, HUD
 * and pending requests. Dispatch holds nothing but references and is built anew for each change.
 */
#include "game/windows/CoreEvents.h"

#include "base/ClientState.h"
#include "core/ports/MarketPort.h"
#include "game/KgameWorldVN.h"
#include "game/chat/ChatPanel.h"
#include "game/chat/PendingRequests.h"
#include "game/hud/Hud.h"
#include "game/ports/DialogPort.h"
#include "game/ports/RolePort.h"
#include "game/ports/SocialPort.h"
#include "game/ports/StoragePort.h"
#include "game/ports/TradePort.h"
#include "game/windows/Openers.h"
#include "game/windows/WindowRegistry.h"

namespace {

namespace Id = CoreDataChangedId;

// The pointer leads into the optional itself, so it is valid only as long as the change that holds
// it. A receiver that needs the value longer must copy it.
template <class T>
const T* PointerTo(const std::optional<T>& value) {
    return value ? &*value : nullptr;
}

/// One `On` for each change that a window shows.
struct Dispatch {
    // The scene must stay the first member: the two below are initialised from it, and
    // Dispatch{scene} supplies only this one.
    KgameWorldVN& scene;
    WindowRegistry& windows = scene.windows();
    Openers& openers = scene.openers();

    // An exact overload wins over this template, so it takes only the types without a handler of
    // their own. A new kind of change therefore compiles without one and is silently ignored.
    void On(const auto& /*any other*/) {}

    void On(const Id::SystemMessage& change) { scene.chat().AMessageArrival(change.message); }
    void On(const Id::Question& change) { scene.requests().QuestionArrival(change); }
    void On(const Id::OwnDeath&) { scene.requests().ShowDeathPrompt(); }
    void On(const Id::GainMessage& change) { scene.hud().addExpLabel(TRemoveCtrlInEncodedText(change.text)); }

    // --- Items ---

    void On(const Id::HeldItem& change) {
        // A change without an item is skipped, because the item is dereferenced for the call.
        if (change.item) windows.Get<BagWindow>().UpdateHeldItem(*change.item, change.present);
    }

    void On(const Id::ItemContainer& change) {
        const auto& [item, added] = change;
        using enum ItemContainerKind;
        // The container alone decides which window is told. Containers not listed have no window
        // here and are dropped.
        switch (item.container) {
            // Removal is passed on as an empty object for slot x, as this call has no flag for
            // added or removed.
            case QuickUse: return windows.UpdateImmediaItem(item.x, added ? item.obj : KUiObjRef{});
            case Bag: return windows.UpdateItem(item, added);
            case PartnerBag: return windows.Get<PartnerBagWindow>().UpdateExtensionItem(item, added);
            case OwnOffer: return windows.Get<TradeWindow>().UpdateGiveItem(item, added);
            // All the equipment is refreshed, so neither the item nor the direction of the change
            // matters.
            case Equipment: return windows.Get<RoleWindow>().RefreshAllEquips();
            case Storage: return windows.UpdateStoreBox(&item, added);
            case Expansion1:
            case Expansion2:
            // The three expansions share one window, so the container goes along to tell them
            // apart.
            case Expansion3: return windows.Get<StoreBoxWindow>().UpdateExItem(item, added, item.container);
            case GiveBox: return windows.UpdateGiveItem(item, added);
            case ItemDisplay: return windows.UpdateItemDisplay(item.obj.id, added);
            default: return;
        }
    }

    void On(const Id::StoreBoxOpen&) { openers.openStorebox(); }
    void On(const Id::GiveOpen& change) { openers.openGive(change.give, change.count); }
    void On(const Id::CompoundOpen& change) { openers.OpenComItemDialog(change.kind); }

    // --- Shops and stalls ---

    void On(const Id::NpcShopOpen& change) {
        // When only the goods have come, no shop is opened: change.shop is passed on only in the
        // other case.
        if (change.goodsOnly)
            openers.ShopGoodsArrived();
        else
            openers.openNpcshop(change.shop);
    }

    void On(const Id::PlayerShopView& change) { openers.ShowPlayerShop(change.seller); }
    void On(const Id::PlayerShopClose&) { openers.ClosePlayerShop(); }

    void On(const Id::PlayerShopItems& change) {
        // The count is tested first, so an emptied stall closes even while it is being viewed.
        // With 5 items an open view is refreshed, and a closed one is opened with nothing but the
        // seller's id filled in.
        if (change.count < 1)
            openers.ClosePlayerShop();
        else if (windows.IsOpen(WorldWindowTag::PlayerShop))
            windows.Get<StallViewWindow>().UpdateItem();
        else
            openers.OpenPlayerShopDialog({.id = change.sellerId});
    }

    // --- Trade. The stakes of a wager change hands by a trade that no window shows ---

    /// When both have asked, only one has answered.
    void On(const Id::TradeOpen& change) {
        // Pending invitations are matched by name and kind, so other requests from the same
        // partner stay. This runs before the ownership test and so also applies to trades that
        // open no window.
        scene.requests().DropIf([&](const NotifyMessage& each) {
            return each.kind == NotifyMessageKind::TradeInvite && each.name == change.partner.name;
        });
        // Only this event names the partner, so ownership can be asked for one id. The trade
        // events below carry none and ask whether there is ownership at all.
        if (!g_pMarket->OwnsNativeTrade(change.partner.id)) openers.OpenPlayerTradeDialog(change.partner);
    }

    void On(const Id::TradeTargetItem& change) {
        if (!g_pMarket->HasNativeOwnership()) windows.Get<TradeWindow>().UpdateTarGiveItem(change.object, change.added);
    }

    void On(const Id::TradeOperation&) {
        if (!g_pMarket->HasNativeOwnership()) windows.Get<TradeWindow>().UpdateTradeOperData();
    }

    void On(const Id::TradeEnd&) {
        // A trade owned by the market never opened the trade window here, so its end is reported
        // to the market and the window is left alone.
        if (g_pMarket->HasNativeOwnership()) return g_pMarket->NativeTradeEnded();
        // The pad has to be closed while the window still exists, so Remove comes second.
        windows.Get<TradeWindow>().ClosePad();
        windows.Remove(WorldWindowTag::PlayerTrade);
    }

    // --- The player and others ---

    void On(const Id::PlayerDataRefresh&) { scene.chat().QueryAllChannel(); }
    void On(const Id::SkillChanged& change) { windows.Get<SkillWindow>().UpdateSkill(change.skill, change.position); }
    void On(const Id::ViewPlayerState& change) { openers.OpenViewStateDialog(change.player); }
    void On(const Id::TeamInfo& change) { openers.UpDataToTeamInfo(PointerTo(change.team)); }

    void On(const Id::TeamChanged& change) {
        // An empty team reaches the window as null. The chat channels are queried again only when
        // there is a team.
        windows.Get<TeamWindow>().UpdateData(PointerTo(change.team));
        if (change.team) scene.chat().QueryAllChannel();
    }

    // --- Scripts ---

    void On(const Id::NpcDialog& change) {
        // The kind is passed on with a portrait or for a task reward. In other cases the dialog
        // gets 0, whatever kind the change carries.
        const bool kindCounts = change.portrait || change.kind == Id::NpcDialog::kTaskReward;
        openers.CreatNpcDialog(change.dialog, PointerTo(change.portrait), kindCounts ? change.kind : 0);
    }

    void On(const Id::TalkDialog& change) {
        // Without pages there is nothing to show, so no dialog is opened.
        if (!change.pages.empty()) openers.CreatTalkDialog(change.pages);
    }

    void On(const Id::NumberInput& change) {
        // Mode 1 asks for a number, and any other value is treated as an answer. Both limits are
        // passed on as they came, unlike those of the text input below.
        openers.openstringBox({.title = change.title,
                               .minimum = change.minimum,
                               .maximum = change.maximum,
                               .kind = InputRequest::kNumber,
                               .mode = change.mode == 1 ? InputMode::AskNumber : InputMode::AnswerNumber});
    }

    void On(const Id::TextInput& change) {
        // A limit of 0 counts as not given. Limits of 0 and 20 become 1 and 20, and 0 and 0 become
        // 1 and 32.
        constexpr int kUsualLimit = 32;
        openers.openstringBox({.title = change.title,
                               .minimum = change.minLength ? change.minLength : 1,
                               .maximum = change.maxLength ? change.maxLength : kUsualLimit,
                               .kind = InputRequest::kText,
                               .initial = change.defaultText,
                               .mode = change.mode == 1 ? InputMode::AskString : InputMode::AnswerString});
    }

    // The bar is opened through the same call with or without info, which arrives as null when it
    // is empty.
    void On(const Id::ProgressBar& change) { openers.openProgressbar(PointerTo(change.info)); }
    void On(const Id::FlyNewsA& change) { openers.OpenFlyNewsDialog(NewsBar::A, change.message); }
    void On(const Id::FlyNewsB& change) { openers.OpenFlyNewsDialog(NewsBar::B, change.message); }

    // --- Quests and rankings ---

    void On(const Id::TaskClientUpdate& change) {
        windows.Get<TaskWindow>().addmsgInfo(change.message.text, change.line, change.message.kind);
    }

    void On(const Id::TaskClientPath& change) { windows.Get<TaskWindow>().addmsgBtnInfo(change.path); }

    void On(const Id::TaskTraceUpdate& change) {
        // The kind comes before the line here, the reverse of addmsgInfo above, so the two calls
        // cannot be copied from one another.
        windows.Get<TaskTrackerWindow>().addmsgIntolist(change.message.text, change.message.kind, change.line);
    }

    void On(const Id::RankIndex& change) {
        // An empty answer is ignored, so it does not replace what the window already has. The same
        // holds for the rows of a ladder below.
        if (!change.entries.empty()) windows.Get<ActivityWindow>().NewIndexArrive(change.entries);
    }

    void On(const Id::RankData& change) {
        if (!change.rows.empty()) windows.Get<ActivityWindow>().NewRankArrive(change.ladder, change.rows);
    }

    // --- Guilds ---

    TongWindow& tong() const { return windows.Get<TongWindow>(); }

    void On(const Id::TongCreateSheet&) { openers.OpenCreatTongSheet(); }
    void On(const Id::TongInfo& change) { tong().UpdateInfo(change.info); }
    void On(const Id::TongAnnounce& change) { tong().UpdateTongAnnounce(change.text); }
    void On(const Id::TongMemberPower& change) { tong().UpdateMemberPower(change.memberId, change.rights); }
    void On(const Id::TongPlayerPower& change) { tong().UpdatePlayerPower(change.rights); }

    void On(const Id::TongRefresh& change) {
        // The change carries a flag, and nothing is refreshed when that is false.
        if (change.refresh) tong().RefeshTongInfo();
    }

    void On(const Id::TongMemberList& change) {
        // The rows are a part of the list that begins at head.start. This change has no sort
        // order, so kUnsorted is passed in its place.
        tong().UpdateMemberList(change.head.start, change.rows, change.head.kind, TongWindow::kUnsorted);
    }

    void On(const Id::TongListMembers& change) {
        // This list is reached through a global pointer and not the registry, and the rows are
        // dropped while it is null.
        if (g_TongList) g_TongList->UpdateMemberList(change.rows);
    }

    // Nothing calls these yet.
    void On(const Id::CoreStopped&) { nisgetinfo = false; }
    void On(const Id::WenGamgItemOpen&) { openers.OpenWenItemDialog(); }
    void On(const Id::ForgingOpen& change) { openers.OpenWindow_DuanZhao(change.kind); }
    void On(const Id::ItemLink& change) { openers.OpenItenLinkDialog(change.link.item); }
    void On(const Id::PlayerShopData&) { windows.Get<StallViewWindow>().UpdateItem(); }

    void On(const Id::StringInput& change) {
        // Limits below 6 are replaced by the usual one: 5 becomes 512, while 6 stays 6.
        constexpr int kShortestLimit = 6, kUsualLimit = 512;
        openers.openstringBox({.title = change.title,
                               .minimum = 1,
                               .maximum = change.maxLength < kShortestLimit ? kUsualLimit : change.maxLength,
                               .textA = change.prompt,
                               .textB = change.defaultText,
                               .kind = change.inputKind});
    }

    void On(const Id::TongMemberListPaged& change) {
        // The figure is fixed to Member here, and the sort order comes from the change, unlike in
        // the handler for TongMemberList.
        tong().UpdateMemberList(change.start, change.rows, TongFigure::Member, change.sortType);
    }
};

}  // namespace

void DispatchCoreChange(KgameWorldVN& scene, const CoreChange& change) {
    // The test comes before the visit, so it holds for all kinds of change. The handler for
    // CoreStopped clears this same flag, and changes after that are dropped for as long as it
    // stays false.
    if (!nisgetinfo) return;
    std::visit([&](const auto& which) { Dispatch{scene}.On(which); }, change);
}
