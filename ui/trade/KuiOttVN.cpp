/*
 * Puts the wager table over the scene and turns touches and keys into requests to ZqOtt.
 * Reconcile, run in each frame, keeps one window in l_window and calls Step, which follows the
 * session first and then calls rebuild only if the Picture differs from m_drawn. The rebuild
 * leaves m_hits, the rectangles that begin searches; m_input later reports a tap, which goes to
 * act, or a long press, which goes to tooltip. A command in act changes the prompt or sends a
 * request and then empties m_drawn, so that the next Step draws the result.
 */
#include "ui/trade/KuiOttVN.h"

#include "core/item/KItemSet.h"
#include "core/wager/OttBag.h"
#include "core/wager/ZqOtt.h"
#include "engine/app/App.h"
#include "game/KgameWorldVN.h"
#include "game/windows/WindowRegistry.h"
#include "ui/item/BagPage.h"
#include "ui/item/OttNativeItemTooltip.h"
#include "ui/trade/OttItems.h"
#include "ui/trade/OttPanel.h"
#include "ui/trade/OttPrompts.h"
#include "ui/trade/OttSkins.h"

#include <algorithm>
#include <climits>
#include <ranges>
#include <utility>

using namespace engine;

// A prompt raises the window from kTableZ to kTopZ; without one it stays two below, so that a
// tooltip at kTopZ lies over the table.
static constexpr int kTableZ = INT_MAX - 2, kTopZ = INT_MAX;
static constexpr float kMargin = 8, kGapToBag = 12;

static KuiOttVN* l_window;

void KuiOttVN::Reconcile(Node& scene) {
    // A window whose parent is another scene is replaced. Its own exit may come after that, which
    // is why onExit clears l_window only if it still points to the window that leaves.
    if (!l_window || l_window->parent() != &scene) {
        l_window = make<KuiOttVN>();
        scene.add(l_window, kTableZ, "wager");
    }
    l_window->Step();
}

bool KuiOttVN::BlocksWorld() { return l_window && l_window->Blocks(); }

bool KuiOttVN::Blocks() const { return ZqOtt::Visible() || m_prompt != Prompt::None || m_tooltip; }

bool KuiOttVN::init() {
    add(m_root = Node::create());
    setTouchListener({.began = [this](const Touch& touch) { return begin(touch); },
                      .moved = [this](const Touch& touch) { m_input.move(touch.id, toLocal(touch.point)); },
                      .ended =
                          [this](const Touch& touch) {
                              if (const auto tapped = m_input.end(touch.id)) act(*tapped);
                          },
                      .cancelled = [this](const Touch&) { m_input.cancelTouch(); }});
    onKey([this](const KeyEvent& event) { return key(event); });
    return true;
}

/// The window leaves only with its scene, and the bag and the tooltip with it.
void KuiOttVN::onExit() {
    m_preview = {};
    if (l_window == this) l_window = nullptr;
    Node::onExit();
}

// --- Each frame ------------------------------------------------------------------------------------------------------

static uint64_t inventoryHash() {
    // Mixes id, cell and stack count of each entry, so that a move or a changed count alters the
    // result as a new item does. The cell becomes one number, x + kColumns * y. The unsigned
    // product simply wraps on overflow.
    constexpr uint64_t kStart = 0x14650fb0739d0383, kPrime = 1099511628211;
    uint64_t hash = kStart;
    for (const ZqOtt::BagEntry& entry : ZqOtt::Inventory())
        for (const int64_t word : {int(entry.id), entry.x + BagPage::kColumns * entry.y, Item[entry.item].m_StackCount})
            hash = (hash ^ uint64_t(word)) * kPrime;
    return hash;
}

void KuiOttVN::Step() {
    if (m_tooltip && (!m_tooltip->parent() || !ZqOtt::Visible())) closeNativeTooltip();
    // Runs before the Picture is taken, since opening or closing the bag can change m_bag.Frame(),
    // and with it the place of the panel.
    FollowSession();
    setZ(m_prompt == Prompt::None ? kTableZ : kTopZ);
    Node* const box = parent()->child(int(WorldWindowTag::MessageBox));  // the lowest one
    if (box && Blocks()) box->setZ(kTopZ);                               // else nobody could close it

    const Picture due{ZqOtt::Current().changes, ZqOtt::Visible() ? inventoryHash() : 0, screen().visible,
                      m_bag.Frame()};
    if (m_drawn && m_drawn->visible != due.visible) m_input.cancelTouch();
    // Stores the new Picture and compares the former one with it; an emptied m_drawn equals no
    // Picture and so forces the rebuild.
    if (std::exchange(m_drawn, due) != due) rebuild();
    if (const auto held = m_input.TakeLongPress()) tooltip(*held);
}

void KuiOttVN::FollowSession() {
    const ZqOtt::Model& model = ZqOtt::Current();
    const bool isPlaying = model.state.phase == ZqOtt::OttPhase::Playing;
    const bool isNew = model.epoch != m_seenEpoch || model.state.session != m_seenSession;
    if (isNew) {
        closeNativeTooltip();
        m_input.cancelTouch();
    }
    // An amount typed in one session must not be sent in the next, so a new session drops the
    // prompt even if it is already being played.
    if (isNew || !isPlaying) {
        m_bag.closeNativeInventory();
        m_prompt = Prompt::None;
    }
    // Holds for a single frame, when play starts or the session changes during play. Later frames
    // pass false to syncNativeInventory, until OpenBag passes true again.
    const bool begins = isPlaying && (isNew || !m_wasPlaying);
    if (begins && g_GameWorld) g_GameWorld->windows().Remove(WorldWindowTag::Marketplace);  // it would hide the table
    if (isPlaying) m_bag.syncNativeInventory(begins);

    m_seenEpoch = model.epoch;
    m_seenSession = model.state.session;
    m_wasPlaying = isPlaying;
}

// --- What it shows ---------------------------------------------------------------------------------------------------

void KuiOttVN::rebuild() {
    m_root->removeChildren();
    m_hits.clear();
    m_compatible = true;
    if (!ZqOtt::Visible()) return;

    const ZqOtt::Model& model = ZqOtt::Current();
    ZqOtt::Trace("ui rebuild begin phase=%u session=%u items=%u/%u", uint32_t(model.state.phase), model.state.session,
                 model.ownItems.size(), model.partnerItems.size());
    const Rect visible = screen().visible;
    // The part of the wanted size that fits between two margins: a room of 416 leaves 400, which
    // is 0.5 of a wanted 800. The floor of 1 keeps the scale above zero on a tiny screen.
    const auto share = [](float room, float wanted) { return std::max(room - 2 * kMargin, 1.f) / wanted; };
    const float scale =
        std::min({share(visible.size.height, kOttPanelSize.height), share(visible.size.width, kOttPromptWidth), 1.f});
    setScale(scale);
    setPosition(visible.origin);

    // The canvas is measured in unscaled units: at a scale of 0.5 it is twice the visible size.
    // PanelCorner needs the scale and position set above, because it calls toLocal.
    OttCanvas canvas(*m_root, visible.size * (1 / scale));
    canvas.compatible = ZqOtt::SkinsReady();
    DrawOttPanel(canvas, PanelCorner(canvas.size));
    if (m_prompt == Prompt::Money) DrawOttKeypad(canvas, m_amount);
    if (m_prompt == Prompt::Cancel) DrawOttCancelPrompt(canvas);
    m_hits = std::move(canvas.hits);
    m_compatible = canvas.compatible;
    ZqOtt::Trace("ui rebuild complete compatible=%d", int(m_compatible));
}

/// Left of the bag, else in the middle.
Vec2 KuiOttVN::PanelCorner(Size canvas) const {
    const Vec2 room{canvas.width - kOttPanelSize.width, canvas.height - kOttPanelSize.height};
    const auto bag = m_bag.Frame();
    if (!bag) return room * 0.5f;
    const Vec2 beside = toLocal({bag->left() - kGapToBag, bag->center().y});
    // A corner at -40 is moved to 8. When the canvas is too small for both margins, the outer max
    // wins and the near margin is kept.
    return {std::max(std::min(beside.x - kOttPanelSize.width, room.x - kMargin), kMargin),
            std::max(std::min(beside.y - kOttPanelSize.height / 2, room.y - kMargin), kMargin)};
}

// --- What the player does --------------------------------------------------------------------------------------------

bool KuiOttVN::begin(const Touch& touch) {
    if (!Blocks()) return false;
    const auto bag = m_bag.Frame();
    // The bag and the tooltip get their own touches, but while a prompt is open the window takes
    // these too.
    const bool isForOthers = (m_tooltip && m_tooltip->parent()) || (bag && bag->contains(touch.point));
    if (isForOthers && m_prompt == Prompt::None) return false;

    const Vec2 point = toLocal(touch.point);
    const auto frontToBack = m_hits | std::views::reverse;
    const auto hit = std::ranges::find_if(frontToBack, [&](const OttHit& one) { return one.rect.contains(point); });
    m_input.begin(touch.id, point, hit == frontToBack.end() ? OttHit{} : *hit);
    return true;
}

static OttHit MeaningOf(Key key) {
    if (key >= Key::Digit0 && key <= Key::Digit9)
        return {.command = OttCommand::Digit, .value = uint32_t(key) - uint32_t(Key::Digit0)};
    switch (key) {
        case Key::Back: return {.command = OttCommand::Close};
        case Key::Return: return {.command = OttCommand::ConfirmMoney};
        case Key::Backspace: return {.command = OttCommand::Backspace};
        default: return {};
    }
}

bool KuiOttVN::key(const KeyEvent& event) {
    if (!Blocks()) return false;
    if (!event.down) act(MeaningOf(event.key));
    return true;
}

void KuiOttVN::act(const OttHit& hit) {
    using Command = OttCommand;
    const bool isTyping = m_prompt == Prompt::Money;
    switch (hit.command) {
        case Command::None: return;
        case Command::ChooseHand:
            // Choosing, locking and editing money need m_compatible, which each drawing starts
            // from SkinsReady(). Leaving does not, so the player can get out of a table that lacks
            // its skins.
            if (m_compatible) ZqOtt::Send(ZqOtt::Choose, hit.value);
            break;
        case Command::Lock:
            if (m_compatible) ZqOtt::Send(ZqOtt::Lock);
            break;
        case Command::OwnStake:
        case Command::OpponentStake: tooltip(hit); break;
        case Command::EditMoney: EditMoney(); break;
        case Command::OpenBag:
            if (m_wasPlaying) m_bag.syncNativeInventory(true);
            break;
        case Command::Done: ZqOtt::DismissResult(); break;
        case Command::Close: closeTop(); break;
        case Command::AskCancel: m_prompt = Prompt::Cancel; break;
        case Command::ConfirmCancel:
            if (ZqOtt::Send(ZqOtt::Leave)) m_prompt = Prompt::None;
            break;
        case Command::Digit:
            // The first digit replaces the stake that EditMoney put in: with 500 shown, a 3 gives
            // 3 and not 5003.
            if (std::exchange(m_amountIsOld, false)) m_amount = 0;
            // Worked out in 64 bits, so that the limit is tested before narrowing: 214748364 and a
            // 7 give 2147483647, which is kept, while an 8 is ignored.
            if (const int64_t longer = int64_t{m_amount} * 10 + hit.value; isTyping && longer <= INT32_MAX)
                m_amount = int(longer);
            break;
        case Command::Backspace:
            // Correcting the old amount keeps it: 500 becomes 50, and a 3 then gives 503.
            m_amountIsOld = false;
            m_amount /= 10;
            break;
        case Command::ConfirmMoney:
            if (isTyping && m_amount <= OttLargestStake() && ZqOtt::Send(ZqOtt::SetMoney, m_amount))
                m_prompt = Prompt::None;
            break;
    }
    // Prompt and amount are not part of Picture, so the redraw has to be forced here.
    m_drawn.reset();
}

void KuiOttVN::EditMoney() {
    const ZqOtt::Model& model = ZqOtt::Current();
    if (!m_compatible || !model.Editable() || !model.state.takesMoney) return;
    closeNativeTooltip();
    m_prompt = Prompt::Money;
    m_amount = model.state.own.stake;
    m_amountIsOld = true;
}

// Each call closes one thing, the tooltip before the prompt and the prompt before a finished
// result. A game still running is not left at once: the cancel prompt asks first.
void KuiOttVN::closeTop() {
    if (m_tooltip)
        closeNativeTooltip();
    else if (m_prompt != Prompt::None)
        m_prompt = Prompt::None;
    else if (ZqOtt::Current().state.phase == ZqOtt::OttPhase::Finished)
        ZqOtt::DismissResult();
    else if (ZqOtt::Visible())
        m_prompt = Prompt::Cancel;
}

// --- The tooltip of a stake ------------------------------------------------------------------------------------------

void KuiOttVN::tooltip(const OttHit& stake) {
    closeNativeTooltip();
    const bool isOwn = stake.command == OttCommand::OwnStake;
    const ZqOtt::Stakes& stakes = isOwn ? ZqOtt::Current().ownItems : ZqOtt::Current().partnerItems;
    const auto offer = stakes.find(stake.value);
    if (offer == stakes.end()) return;

    // An own item that cannot be built from the offer can still be taken back: it lies in the bag.
    const ZqOtt::ItemView view = ZqOtt::BuildItem(offer->second);
    // Kept in a member because the tooltip describes the built item by its index;
    // closeNativeTooltip lets go of it only after removing the tooltip.
    if (view.item) m_preview = PreviewItem(*view.item);
    const int item = view.item ? m_preview.Index() : ItemSet.SearchID(stake.value);
    if (!IsItemIndex(item)) return;

    KUiItemdObject object;
    object.obj = {UiObjKind::Item, item};
    object.width = Item[item].m_Width;
    object.height = Item[item].m_Height;
    object.rect = {toWorld(stake.rect.origin), stake.rect.size * scaleX()};
    m_tooltip = OttNativeItemTooltip::createForOtt(object, {}, ItemTooltipMode::Bag, stake.value,
                                                   isOwn ? OttTooltipAction::Withdraw : OttTooltipAction::None);
    if (!m_tooltip) return closeNativeTooltip();
    parent()->add(m_tooltip, kTopZ);
}

void KuiOttVN::closeNativeTooltip() {
    // The member is emptied before remove() runs, and the local reference keeps the node alive
    // during that call.
    if (const Ref<Node> shown = std::exchange(m_tooltip, {})) shown->remove();
    m_preview = {};
}
