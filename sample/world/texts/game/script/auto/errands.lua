-- What there is to do in town: with whom, which of their answers leads there, and what to ask for once their window is open.
--
-- A chore answers its next intent, or nil when it is done. One that the client refuses is done too: only so does the script
-- learn that nothing is left to sell, to repair or to store.

local HasEquipmentInBag = function()
    return Find(game.inventory.items, game.inventory.item_count, function(item) return item.genre == 0 and item.place == 3 end)
end

local Withdraw = function(set, bag)
    local amount = min(set.withdraw_amount - bag.carry_money, bag.storage_money)
    local wouldGoBack = set.keep_money and set.keep_amount >= 1 and set.keep_amount < set.withdraw_amount
    return set.withdraw_money and amount >= 1 and not wouldGoBack and {type = Intent.Withdraw, amount = amount}
end

local Deposit = function(set, bag)
    local amount = bag.carry_money - set.keep_amount
    local wouldComeBack = set.withdraw_money and set.keep_amount < set.withdraw_amount
    return set.keep_money and set.keep_amount >= 1 and amount >= 1 and not wouldComeBack
        and {type = Intent.Deposit, amount = amount}
end

local Store = function(set)
    return set.move_item and %HasEquipmentInBag() and {type = Intent.Store}
end

local Sell = function(set)
    return set.sell_item and %HasEquipmentInBag() and {type = Intent.Sell}
end

local Repair = function(set, bag)
    return set.repair_equipment and bag.min_durability_percent < 100 and {type = Intent.Repair}
end

-- The last cell is kept for medicine.
local BuyPortals = function(set, bag)
    local lacksMedicine = (set.buy_hp and bag.life_items < 1) or (set.buy_mp and bag.mana_items < 1)
    return set.buy_portal and bag.town_portals < set.buy_portal_count and bag.free_cells > (lacksMedicine and 1 or 0)
        and {type = Intent.Buy, item_kind = Medicine.Portal, amount = 1}
end

local BuyAntidotes = function(set, bag)
    return set.buy_antidote and bag.antidotes < set.buy_antidote_count
        and {type = Intent.Buy, item_kind = Medicine.Antidote, amount = 1}
end

-- `key` is "hp" or "mp". The client buys medicine only by its name; it knows the price once the shop is open.
local BuyMedicine = function(set, bag, key, kind, carried)
    local prefix = "buy_" .. key
    local missing, name, price = set[prefix .. "_count"] - carried, set[prefix .. "_name"], game.ui[prefix .. "_unit_price"]
    if not set[prefix] or missing < 1 or name == "" then return nil end
    local affordable = price > 0 and floor(bag.carry_money / price) or missing
    if affordable < 1 then return carried < 1 and {type = Intent.StopSession, reason_code = Reason.NoMoneyForMedicine} end
    local amount = max(min(missing, affordable, bag.free_cells), 1)
    return {type = Intent.Buy, item_kind = kind, item_name = name, goods_id = set[prefix .. "_goods_id"], amount = amount}
end

local BuyLife = function(set, bag)
    return %BuyMedicine(set, bag, "hp", Medicine.Life, bag.configured_life_items)
end

local BuyMana = function(set, bag)
    return %BuyMedicine(set, bag, "mp", Medicine.Mana, bag.configured_mana_items)
end

local keeper = {service = "repository", window = "storage", words = {"ruong", "kho", "cat do", "gui do"}}
local grocer = {service = "groceries", window = "shop", words = {"tap hoa", "mua ban", "cua hang", "giao dich"}}
local healer = {service = "pharmacy", window = "shop", words = {"thuoc", "duoc pham", "mua ban", "cua hang"}}

-- The client stores any equipment, but sells only what the player does not keep. So selling comes before storing.
Errands = {
    {person = keeper, text = "Thủ Khố: rút tiền", chores = {Withdraw}},
    {person = grocer, text = "Tạp Hóa: xử lý hậu cần", chores = {Sell, Repair, BuyPortals}},
    {person = healer, text = "Dược Phòng: bổ sung thuốc", chores = {BuyLife, BuyMana, BuyAntidotes}},
    {person = keeper, text = "Thủ Khố: cất đồ", chores = {Store, Deposit}},
}
