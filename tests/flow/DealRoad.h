#pragma once

#include "tests/flow/PlayRoad.h"

#include <map>

namespace practice {
struct Ware;
}

/// What a player has, or by how much a deal changes that. Pieces are counted by their names (UTF-8).
struct Wealth {
    int money = 0, coins = 0;
    std::map<std::string, int> pieces{};

    bool operator==(const Wealth&) const = default;
    Wealth Plus(const Wealth& change, int times = 1) const;
    Wealth After(int moneyPaid, int coinsPaid, const std::string& name = {}, int count = 0) const;
};
void PrintTo(const Wealth&, std::ostream*);

/// The hands of a player who buys, sells, trades and wagers.
class DealRoad : public PlayRoad {
protected:
    void TearDown() override;
    void Pass(engine::Seconds time);  ///< in frames of `frameTime`

    // --- The server's books ---
    void Refit(int money, int coins);  ///< with an empty bag
    void FillBag();
    Wealth Books(uint32_t player = 0);  ///< 0: the own
    std::vector<practice::Ware> WaresOf(uint32_t seller);
    /// Both sides hold the same, the pool nothing else, and no deal or lock is left.
    void ExpectSettled();
    void ExpectSettled(const Wealth& expected);
    testing::AssertionResult Relinks();  ///< after a cut connection, at once and with nothing pending

    // --- Any window ---
    virtual void Press(const engine::Node*, engine::Seconds wait = 0.3s);
    void Press(const std::string& name, engine::Seconds wait = 0.3s);
    void PressItem(uint32_t id) { Press("item_" + std::to_string(id)); }
    void CloseTooltip();
    void AnswerInput(std::string_view text, engine::Seconds wait = 1.2s);
    static std::string TextOf(const engine::Node* node) { return node ? node->shownText() : ""; }

    // --- Shops ---
    void VisitShop(const std::string& person, std::string_view answer);
    const engine::Node* GoodsAt(int shop, int column);
    void OpenTreasureShop();
    void ChooseTab(int tab);
    void AskFor(int card, int count);
    std::string InDialog(std::string_view label) { return TextOf(stage.find("purchase")->child(label)); }

    // --- Stalls and the marketplace ---
    void Price(uint32_t item, std::string_view amount, const std::string& currency);  ///< all but the confirming tap
    void VisitStall(uint32_t seller);
    void LeaveStall();
    engine::Node* OnCard(int card, std::string_view name);

    // --- Another player ---
    void ChooseAction(uint32_t player, const std::string& entry);
    void AnswerRequest(const std::string& button);
    void TradeWith(uint32_t player);
    void WagerWith(uint32_t player);
    void PutIn(uint32_t item);
    void Lock(const std::string& money);
    void Stake(uint32_t item, std::string_view money);  ///< all but the keypad's confirming tap

    engine::Seconds frameTime = 50ms;
    bool takesPictures = true;
};
