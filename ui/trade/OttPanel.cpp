/*
 * Draws the wager's panel from the current model onto a canvas and notes what can be tapped. A
 * Panel is made for a single drawing, and its places are relative to the panel's corner. The order
 * matters: the two sides come first, because a missing picture there clears the canvas's
 * compatible flag, and the report to ZqOtt, the status line and the lock button all depend on it.
 */
#include "ui/trade/OttPanel.h"

#include "base/text/Literals.h"
#include "base/text/PlayerName.h"
#include "core/npc/KNpc.h"
#include "core/npc/ShownName.h"
#include "core/wager/ZqOtt.h"
#include "engine/node/Layer.h"
#include "engine/node/Shapes.h"
#include "engine/node/Sprite.h"
#include "ui/common/Captions.h"
#include "ui/common/Fitting.h"
#include "ui/trade/OttItems.h"

using namespace engine;
using ZqOtt::OttPhase;
using ZqOtt::OttResult;

namespace {

// From the panel's lower left corner.
constexpr Rect kTitle{{48, 352}, {128, 22}}, kBagButton{{176, 352}, {40, 20}};
// Reaches from 66 up to 352 and holds both sides. The own money, at 46, lies below it and is
// therefore drawn outside the clip.
constexpr Rect kOfferArea{{12, 66}, {200, 286}};
constexpr Rect kOpponentName{{12, 336}, {128, 16}}, kOpponentLock{{140, 336}, {72, 16}};
// Each grid has 88 below its upper edge, which is four rows of 22: from 336 down to the opponent's
// money at 248, and from 154 down to the area's edge at 66. Larger cells or more rows would run
// into these.
constexpr Vec2 kOpponentGrid{24, 336}, kOwnGrid{24, 154};  // their upper left corners
constexpr Rect kOpponentMoney{{12, 232}, {200, 16}}, kOwnMoney{{12, 46}, {200, 20}};
constexpr Rect kHandStrip{{12, 208}, {200, 24}}, kOpponentHand{{100, 208}, {24, 24}};
constexpr Rect kFirstHand{{28, 168}, {40, 40}};
constexpr Rect kOwnName{{12, 154}, {128, 14}}, kOwnLock{{140, 154}, {72, 14}};
constexpr Rect kStatus{{12, 30}, {200, 16}};
constexpr Rect kLeftButton{{12, 8}, {96, 22}}, kRightButton{{116, 8}, {96, 22}};
// The three hands start at 28, 92 and 156; being 40 wide, they have gaps of 24 between them.
constexpr float kCell = 22, kHandStep = 64;

constexpr Rect kStripOfSheet{{12, 207}, {276, 38}};
// Skin names by sign: sign 1 is the first, and 0 stands for no choice, so each use subtracts one
// after ruling out 0.
constexpr std::string_view kHands[] = {"keo", "bua", "bao"};
// The values are passed on as frame numbers of the hand's skin, so their order has to match its
// pictures.
enum HandFrame { kNotChosen, kChosen, kBeaten };

constexpr Color kGreen{64, 229, 104}, kRed{255, 69, 69}, kGrey{190, 190, 190};

class Panel {
public:
    Panel(OttCanvas& canvas, Vec2 corner) : m_canvas(canvas), m_corner(corner) {}
    void Draw();

private:
    // Moves a place from the panel's corner into the window, where the canvas and the hits expect
    // it.
    Rect At(Rect place) const { return {m_corner + place.origin, place.size}; }
    bool IsFinished() const { return m_state.phase == OttPhase::Finished; }

    void DrawOpponent();
    void DrawOwnSide();
    void DrawLock(std::string_view name, bool locked, Rect place);
    void DrawMoney(std::string_view name, std::string_view caption, int amount, Rect place);
    void DrawGrid(Vec2 upperLeft, const ZqOtt::Stakes&, OttCommand);
    void DrawStake(const ZqOtt::OfferItem&, Rect);
    void DrawStatus();
    void DrawButtons();

    OttCanvas& m_canvas;
    const Vec2 m_corner;
    const ZqOtt::Model& m_model = ZqOtt::Current();
    const ZqOtt::State& m_state = m_model.state;
};

void Panel::Draw() {
    m_canvas.panel(At({{}, kOttPanelSize}));
    m_canvas.text("ott-title", Tcvn3("Oẳn tù tì"), At(kTitle), {14, Align::Center});
    m_canvas.button(At(kBagButton), {"ott-bag", "Túi", OttCommand::OpenBag});
    // Runs the drawing before it returns, so the stakes have had their say on compatible by the
    // time it is read below.
    m_canvas.clipped(At(kOfferArea), [this] {
        DrawOpponent();
        DrawOwnSide();
    });
    DrawMoney("ott-own-money", "Tiền mình cược: ", m_state.own.stake, kOwnMoney);
    // Noted in every phase and whether or not the side is locked; the drawing itself makes no such
    // check.
    m_canvas.hits.push_back({At(kOwnMoney), OttCommand::EditMoney});

    // Both conditions are needed: the canvas knows only of pictures that did not load, the model
    // of stakes that it does not have.
    ZqOtt::SetPresentationValid(m_canvas.compatible && m_model.HasAllStakes());
    DrawStatus();
    DrawButtons();
}

// --- The two sides ---------------------------------------------------------------------------------------------------

void Panel::DrawOpponent() {
    m_canvas.text("ott-opponent", PlayerNameInText(m_state.partnerName), At(kOpponentName), {});
    DrawLock("ott-opponent-lock", m_state.partner.locked, kOpponentLock);
    DrawGrid(kOpponentGrid, m_model.partnerItems, OttCommand::OpponentStake);
    DrawMoney("ott-opponent-money", "Đối thủ: ", m_state.partner.stake, kOpponentMoney);

    m_canvas.sheet(kStripOfSheet, At(kHandStrip));
    // While the choice is 0 a question mark stands in the strip. The result is seen from our side,
    // so our win shows the opponent's hand as beaten: choice 2 is then "bua" in frame 2.
    if (const uint32_t hand = m_state.partner.choice)
        m_canvas.skin(kHands[hand - 1], m_state.result == OttResult::Win ? kBeaten : kChosen, At(kOpponentHand));
    else
        m_canvas.text("ott-hidden-hand", "?", At(kHandStrip), {14, Align::Center, TextColor::kWhite});
}

void Panel::DrawOwnSide() {
    // Before the end our hand stays in the chosen frame, whatever the result field holds.
    const HandFrame chosen = IsFinished() && m_state.result == OttResult::Lose ? kBeaten : kChosen;
    Rect place = At(kFirstHand);
    // The sign is both the place in kHands plus one and the value of the hit, so a tap on the
    // second hand sends ChooseHand with 2.
    for (uint32_t hand = 1; hand <= ZqOtt::kSigns; hand++, place.origin.x += kHandStep) {
        m_canvas.skin(kHands[hand - 1], hand == m_state.own.choice ? chosen : kNotChosen, place);
        m_canvas.hits.push_back({place, OttCommand::ChooseHand, hand});
    }
    // Without an own character the name is left blank.
    m_canvas.text("ott-own", OwnNpc() ? ShownName(*OwnNpc()) : "", At(kOwnName), {});
    DrawLock("ott-own-lock", m_state.own.locked, kOwnLock);
    DrawGrid(kOwnGrid, m_model.ownItems, OttCommand::OwnStake);
}

void Panel::DrawLock(std::string_view name, bool locked, Rect place) {
    m_canvas.text(name, Tcvn3(locked ? "Đã khóa" : "Chưa khóa"), At(place),
                  {11, Align::Center, locked ? TextColor::kYellow : kGrey});
}

void Panel::DrawMoney(std::string_view name, std::string_view caption, int amount, Rect place) {
    constexpr float kIndent = 6;
    const Rect field = At(place);
    m_canvas.skin("input", 0, field);
    m_canvas.text(name, OttMoneyText(caption, amount),
                  {field.origin + Vec2{kIndent, 0}, {field.size.width - 2 * kIndent, field.size.height}}, {});
}

// --- Stakes ----------------------------------------------------------------------------------------------------------

void Panel::DrawGrid(Vec2 upperLeft, const ZqOtt::Stakes& stakes, OttCommand command) {
    const auto cells = [&](int x, int y, int width, int height) {
        // Rows count downwards but the window's y grows upwards, so the lower edge is found from
        // the row below the item. In the opponent's grid, an item 1 wide and 2 high at column 3,
        // row 1 starts at 24 + 66 = 90 and 336 - 66 = 270, and is 22 by 44.
        return At({upperLeft + Vec2{kCell * x, -kCell * (y + height)}, {kCell * width, kCell * height}});
    };
    for (int y = 0; y < ZqOtt::kRows; y++)
        for (int x = 0; x < ZqOtt::kColumns; x++) m_canvas.skin("slot", 0, cells(x, y, 1, 1));
    // After the slots, so that the stakes lie over them. The hit covers all cells of an item and
    // carries its id.
    for (const auto& [id, offer] : stakes) {
        const Rect place = cells(offer.x, offer.y, offer.width, offer.height);
        DrawStake(offer, place);
        m_canvas.hits.push_back({place, command, id});
    }
}

Node* Highlight(Rect place) {
    // One less on each side, so that neighbouring highlights do not touch.
    const Size size{place.size.width - 2, place.size.height - 2};
    Node* const glow = ColorLayer::create({255, 214, 70, 42}, size);
    glow->setPosition(place.origin + Vec2{1, 1});
    Shapes* const outline = Shapes::create();
    // A child of the glow, so it starts at zero. The colour is that of the fill, but here its
    // parts run from 0 to 1.
    outline->rect({{}, size}, {1, 214 / 255.f, 70 / 255.f, 0.9f}, false);
    glow->add(outline);
    return glow;
}

void Panel::DrawStake(const ZqOtt::OfferItem& offer, Rect place) {
    constexpr float kMargins = 4, kCountHeight = 12;
    const ZqOtt::ItemView view = ZqOtt::BuildItem(offer);
    const std::string name = "stake_" + std::to_string(offer.id);
    // An item of a single cell is already framed by its slot; a larger one gets one highlight over
    // all its cells.
    if (offer.width > 1 || offer.height > 1) m_canvas.add(Highlight(place), name + "_color");

    if (Sprite* const icon = ZqOtt::ItemIcon(view.icon)) {
        // Leaves 2 free on each side: a single cell of 22 gives the picture 18.
        FitInBox(*icon, {place.size.width - kMargins, place.size.height - kMargins});
        icon->setPosition(place.center());
        m_canvas.add(icon, name);
    } else {
        // This reaches beyond the one stake: the status line then tells of missing data, and the
        // lock button is disabled.
        m_canvas.compatible = false;
        m_canvas.text(name, "?", place, {20, Align::Center, kRed});
    }
    // The count can be there without an item, as BuildItem notes it before checking it.
    if (view.count)
        m_canvas.text(name + "_count", std::to_string(*view.count), {place.origin, {place.size.width, kCountHeight}},
                      {10, Align::Center});
}

// --- Status and buttons ----------------------------------------------------------------------------------------------

Color StatusColor(const ZqOtt::State& state) {
    // Until the end the colour tells only whether we have locked; afterwards it tells the result,
    // with gold for anything but a win or a loss.
    if (state.phase != OttPhase::Finished) return state.own.locked ? TextColor::kYellow : TextColor::kWhite;
    return state.result == OttResult::Win ? kGreen : state.result == OttResult::Lose ? kRed : OttCanvas::kGold;
}

void Panel::DrawStatus() {
    // Missing pictures take precedence over the status text of the game, in any phase.
    const bool isWhole = m_canvas.compatible;
    m_canvas.text("ott-status", isWhole ? ZqOtt::StatusText() : Tcvn3("Thiếu dữ liệu OTT."), At(kStatus),
                  {10, Align::Center, isWhole ? StatusColor(m_state) : kRed});
}

void Panel::DrawButtons() {
    // A choice of 0 means that no hand was picked yet, and without one there is nothing to lock.
    const bool mayLock = m_model.Editable() && m_canvas.compatible && m_state.own.choice != 0;
    m_canvas.button(At(kLeftButton), {"ott-lock", "Khóa", OttCommand::Lock, 0, mayLock});
    // One place serves two buttons: once finished it is Done, which is always enabled; before that
    // it is Cancel, disabled while the model is busy.
    m_canvas.button(At(kRightButton),
                    IsFinished()
                        ? OttCanvas::Button{"ott-done", "Xong", OttCommand::Done, 0, true, true}
                        : OttCanvas::Button{"ott-cancel", "Hủy", OttCommand::AskCancel, 0, !m_model.IsBusy(), true});
}

}  // namespace

void DrawOttPanel(OttCanvas& canvas, Vec2 corner) { Panel(canvas, corner).Draw(); }
