// What a talk can ask beside a question: pages, a number, a text, items and the choice of a reward. Pages, hand-in and reward
// are the clerk's small quest, which may be done again and again.

#include "sample/server/game/Dialogs.h"

#include "base/text/Literals.h"
#include "sample/server/game/Deal.h"
#include "sample/server/game/Items.h"
#include "sample/server/game/Realm.h"

namespace practice {

namespace {

// A player has at most one open question. Each handler of replies resets this to `Nothing` as it
// reads it, so a repeated reply finds nothing to act on.
enum class Awaited { Nothing, LastPage, Number, Text, Items, Reward };
enum class Stage { NotBegun = 0, HasLetter = 1, HandedIn = 2, Rewarded = 3 };  // as the quest log's script reads it
constexpr int kStageTask = 1001;

struct Visit {
    Awaited awaited = Awaited::Nothing;
    Stage stage = Stage::NotBegun;
};

// An entry appears at the first look-up. It outlasts the player's leaving, so the stage is still
// known when he enters again.
struct Visits {
    std::map<uint32_t, Visit> byPlayer;
};

// The order is part of the protocol with the client, which answers by index: 1 means the second
// entry, five mana potions.
const struct Reward {
    std::string answer;  ///< label, a slash, and the picture's path or its number in the list
    sample::ItemKind kind;
    int count;
} kRewards[] = {{Tcvn3("Thuốc sinh lực/\\spr\\datau\\life.spr"), sample::ItemId::LifePotion, 5},
                {Tcvn3("Thuốc nội lực/\\spr\\datau\\mana.spr"), sample::ItemId::ManaPotion, 5},
                {Tcvn3("Nhẫn/12"), sample::ItemId::Ring, 1}};

}  // namespace

// A head of 16 bytes, with the data's length at 12, comes before the data; 100 bytes of data make
// a message of 116. Since the length is sent, the data may contain zero bytes.
Message ScriptAction(const ScriptHead& head, std::string_view data) {
    constexpr size_t kHead = 16;
    return Message(GameAnswer::ScriptAction, kHead + data.size())
        .Put(3, head.kind)
        .Put(4, head.form)
        .Put(5, head.count)
        .Put(6, head.isStringId)
        .Put(7, head.answerGoesToServer)
        .Put(8, head.parameter)
        .Put<int32_t>(12, data.size())
        .Text(kHead, data);
}

static Visit& VisitOf(Realm& realm, const Player& player) { return realm.State<Visits>().byPlayer[player.id]; }

static void Ask(Realm& realm, Player& player, const Message& question, Awaited awaited) {
    player.Send(question);
    // Ends a question of the talk that may still be open. With `page` set, `Answer` would leave
    // the reply to the talk.
    player.page = nullptr;
    VisitOf(realm, player).awaited = awaited;
}

/// One page, of whose end nobody wants to hear.
static void Tell(const Player& player, std::string_view text) {
    player.Send(ScriptAction({.form = ScriptHead::Pages, .count = 1}, text));
}

static void TellStage(Realm& realm, Player& player) {
    const Stage stage = VisitOf(realm, player).stage;
    // Sends nothing while the quest has not begun. It runs at each change of stage and again at
    // entering, when the client has to learn the stage anew.
    if (stage != Stage::NotBegun) player.Send(Message(GameAnswer::TaskValue).Put(1, kStageTask).Put(5, stage));
}

static void Advance(Realm& realm, Player& player, Stage stage) {
    VisitOf(realm, player).stage = stage;
    TellStage(realm, player);
}

// --- Pages, after which the quest begins ----------------------------------------------------------------------------

static const Goods& Letter(const Realm& realm) { return realm.items.Plain(sample::ItemId::Letter).goods; }

static bool IsLetter(const Realm& realm, const OwnedItem& item) {
    // Only genre and detail count, so letters that differ in other properties are accepted too.
    return item.goods.genre == Letter(realm).genre && item.goods.detail == Letter(realm).detail;
}

/// The value is the pages, joined by bars.
static void ShowPages(Realm& realm, Player& player, const std::string& pages) {
    // Bars separate the pages, so there is one more page than bars: "a|b|c" has 3. The count must
    // fit into one byte.
    const auto count = uint8_t(std::ranges::count(pages, '|') + 1);
    Ask(realm, player,
        ScriptAction({.form = ScriptHead::Pages, .count = count, .answerGoesToServer = true, .parameter = 1}, pages),
        Awaited::LastPage);
}

static void BeginQuest(Realm& realm, Player& player) {
    // Whoever has handed in the letter but not had his reward keeps that stage; starting over
    // would cost him the reward. After `Rewarded` the quest may begin again.
    if (VisitOf(realm, player).stage == Stage::HandedIn) return;
    const auto isLetter = [&](const OwnedItem& item) { return IsLetter(realm, item); };
    // A letter already in the bag will do, and the short circuit then gives no second one. If
    // there is no room for a new one, the stage stays as it was.
    if (std::ranges::any_of(player.bag.Items(), isLetter) || GiveItem(realm, player, Letter(realm)))
        Advance(realm, player, Stage::HasLetter);
    else
        TellRefusal(player, DealResult::NoRoom);
}

// --- A number and a text --------------------------------------------------------------------------------------------

enum class InputKind : uint8_t { Text = 2, Number = 3 };

// Both kinds share one layout. The title is cut to 31 bytes because the upper bound follows at 37.
static Message Input(InputKind kind, std::string_view title, int least, int most) {
    constexpr size_t kSize = 77, kLongestTitle = 31;
    constexpr uint8_t kInput = 2;
    return Message(GameAnswer::ScriptDialog, kSize)
        .Put(3, kInput)
        .Put(4, kind == InputKind::Number)
        .Text(5, title.substr(0, kLongestTitle))
        .Put(37, most)
        .Put(41, least);
}

static void AskNumber(Realm& realm, Player& player, const std::string& title) {
    Ask(realm, player, Input(InputKind::Number, title, 0, INT32_MAX), Awaited::Number);
}

static void AskText(Realm& realm, Player& player, const std::string& title) {
    Ask(realm, player, Input(InputKind::Text, title, 1, 30), Awaited::Text);
}

static bool RepeatInput(Realm& realm, Player& player, Request request) {
    constexpr size_t kTextAt = 6;
    const InputKind kind{Get<uint8_t>(request, 3)};
    // Cleared before the kinds are compared, so a reply of the wrong kind also uses up the
    // question.
    const Awaited awaited = std::exchange(VisitOf(realm, player).awaited, Awaited::Nothing);
    if (awaited == Awaited::Number && kind == InputKind::Number)
        Tell(player, Tcvn3("Ta đã ghi vào sổ con số ") + std::to_string(Get<int32_t>(request, 4)) + ".");
    else if (awaited == Awaited::Text && kind == InputKind::Text && request.size() > kTextAt)
        Tell(player, Tcvn3("Ta đã ghi vào sổ: ") + GetText(request, kTextAt, request.size() - kTextAt));
    // A known kind counts as handled even if nobody asked for it; only an unknown one is turned
    // down.
    return kind == InputKind::Number || kind == InputKind::Text;
}

// --- Handing in -----------------------------------------------------------------------------------------------------

static void AskForLetter(Realm& realm, Player& player, const std::string& prompt) {
    // Prompt and button label travel as one text with a zero byte between them.
    Ask(realm, player,
        ScriptAction({.form = ScriptHead::HandIn, .count = 1, .answerGoesToServer = true, .parameter = 1},
                     prompt + '\0' + Tcvn3("Nộp thư tay")),
        Awaited::Items);
}

/// A row names where an item lies, and then its cell in the box.
static bool TakeLetter(Realm& realm, Player& player, Request request) {
    constexpr size_t kFirstRow = 11, kRow = 5;
    // Two rows make 11 + 2 * 5 = 21 bytes. As the size must match exactly, the loop below can read
    // each row without running past the end.
    if (request.size() != kFirstRow + kRow * Get<uint32_t>(request, 7)) return false;
    // A hand-in for which nobody asked is accepted without effect.
    if (std::exchange(VisitOf(realm, player).awaited, Awaited::Nothing) != Awaited::Items) return true;
    for (size_t at = kFirstRow; at < request.size(); at += kRow) {
        const OwnedItem* const item = player.bag.At({ItemPlace{request[at]}, request[at + 1], request[at + 2]});
        // The rows are only hints: what counts is what the player's own bag holds at that spot.
        // The first letter found in the bag proper is taken, and later rows are not looked at.
        if (!item || item->spot.place != ItemPlace::Bag || !IsLetter(realm, *item)) continue;
        player.Send(player.bag.Take(item->id));
        Advance(realm, player, Stage::HandedIn);
        TellNotice(player, "Thư lại đã nhận thư. Hãy hỏi ông ấy về phần thưởng.");
        return true;
    }
    // The question has been used up by now, so the player must open the hand-in again for another
    // attempt.
    TellNotice(player, "Thư lại chỉ nhận Thư tay.");
    return true;
}

// --- The reward -----------------------------------------------------------------------------------------------------

static void OfferRewards(Realm& realm, Player& player, const std::string& question) {
    if (VisitOf(realm, player).stage != Stage::HandedIn) return Tell(player, Tcvn3("Nộp thư đã, rồi hãy lĩnh thưởng."));
    std::string text = question;
    // Gives the question and then each reward's label, separated by bars, in the order in which
    // the client will number them.
    for (const Reward& reward : kRewards) text += "|" + reward.answer;
    Ask(realm, player,
        ScriptAction({.form = ScriptHead::Reward, .count = std::size(kRewards), .answerGoesToServer = true}, text),
        Awaited::Reward);
}

// Reached only after `OfferRewards` has found the stage to be `HandedIn`. If the bag is full the
// stage stays, and the player can come back once he has room; success moves it on, so one letter
// earns one reward.
static void GiveReward(Realm& realm, Player& player, const Reward& reward) {
    if (!GiveItem(realm, player, realm.items.Plain(reward.kind).goods, reward.count)) {
        TellRefusal(player, DealResult::NoRoom);
        return;
    }
    Advance(realm, player, Stage::Rewarded);
    TellNotice(player, "Phần thưởng đã vào hành trang.");
}

/// The end of the pages, a cancelled hand-in or a reward. The answers to questions are the talk's.
static bool Answer(Realm& realm, Player& player, Request request) {
    const Awaited awaited = std::exchange(VisitOf(realm, player).awaited, Awaited::Nothing);
    // With a page open the answer belongs to the talk, and false leaves it unhandled here.
    if (player.page || awaited == Awaited::Nothing) return false;
    const auto index = Get<uint32_t>(request, 1);
    if (awaited == Awaited::LastPage) BeginQuest(realm, player);
    // An index of 3 or more picks nothing, yet the question is closed. A cancelled hand-in fits
    // neither branch and merely ends.
    if (awaited == Awaited::Reward && index < std::size(kRewards)) GiveReward(realm, player, kRewards[index]);
    return true;
}

void AddDialogs(Rules& rules) {
    rules.requests.push_back({GameRequest::SelectAnswer, Answer});
    rules.requests.push_back({GameRequest::AskReply, RepeatInput});
    rules.requests.push_back({GameRequest::Give, TakeLetter});
    rules.acts.insert({{"pages", ShowPages},
                       {"number", AskNumber},
                       {"text", AskText},
                       {"handin", AskForLetter},
                       {"reward", OfferRewards}});
    rules.atEntering.push_back(TellStage);
    // An open question does not survive leaving, whereas the stage does.
    rules.atLeaving.push_back([](Realm& realm, Player& player) { VisitOf(realm, player).awaited = Awaited::Nothing; });
}

}  // namespace practice
