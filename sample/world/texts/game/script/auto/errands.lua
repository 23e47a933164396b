-- What there is to do in town: with whom, which of their answers leads there, and what to ask for once their window is open.
--
-- A chore answers its next intent, or nil when it is done; and what the player reads if that has not been enough. One that the
-- client refuses is done too: only so does the script learn that nothing is left to sell, to repair or to store.

Chores = {}

local HasEquipmentInBag = function()
    return Find(game.inventory.items, game.inventory.item_count, function(item) return item.genre == 0 and item.place == 3 end)
end

-- One visit would withdraw what the other stores.
local IsToAndFro = function(set)
    return set.withdraw_money and set.keep_money and set.keep_amount >= 1 and set.keep_amount < set.withdraw_amount
end

function Chores.Withdraw(set, bag)
    if not set.withdraw_money or set.withdraw_amount < 1 then return nil, "chưa đặt rút tiền" end
    if %IsToAndFro(set) then return nil, "rút nhiều hơn số giữ lại" end
    local amount = min(set.withdraw_amount - bag.carry_money, bag.storage_money)
    return amount >= 1 and {type = Intent.Withdraw, amount = amount}, "rương cũng hết tiền"
end

function Chores.Deposit(set, bag)
    if not set.keep_money or set.keep_amount < 1 then return nil, "chưa đặt cất tiền" end
    if %IsToAndFro(set) then return nil, "rút nhiều hơn số giữ lại" end
    local amount = bag.carry_money - set.keep_amount
    return amount >= 1 and {type = Intent.Deposit, amount = amount}, "số giữ lại quá cao"
end

function Chores.Sell(set)
    if not set.sell_item and not set.move_item then return nil, "chưa bật bán hay cất trang bị" end
    return set.sell_item and %HasEquipmentInBag() and {type = Intent.Sell}, "không có gì bán hay cất được"
end

function Chores.Store(set)
    return set.move_item and %HasEquipmentInBag() and {type = Intent.Store}, Trip.why[Chores.Sell]
end

function Chores.Repair(set, bag)
    if not set.repair_equipment then return nil, "chưa bật sửa trang bị" end
    return bag.min_durability_percent < 100 and {type = Intent.Repair}, "không đủ tiền sửa"
end

-- The last cell is kept for medicine.
function Chores.BuyPortals(set, bag)
    local lacksMedicine = (set.buy_hp and bag.life_items < 1) or (set.buy_mp and bag.mana_items < 1)
    return set.buy_portal and bag.town_portals < set.buy_portal_count and bag.free_cells > (lacksMedicine and 1 or 0)
        and {type = Intent.Buy, item_kind = Medicine.Portal, amount = 1}
end

function Chores.BuyAntidotes(set, bag)
    return set.buy_antidote and bag.antidotes < set.buy_antidote_count
        and {type = Intent.Buy, item_kind = Medicine.Antidote, amount = 1}
end

-- `key` is "hp" or "mp". The client buys medicine only by its name. It tells the price once the shop is open, but not while the
-- partner's bag holds enough.
local BuyMedicine = function(set, bag, key, kind, carried)
    local prefix = "buy_" .. key
    local count, name, price = set[prefix .. "_count"], set[prefix .. "_name"], game.ui[prefix .. "_unit_price"]
    if not set[prefix] or count < 1 then return nil, "chưa đặt mua thuốc" end
    if carried >= count then return nil end
    if name == "" then return nil, "chưa chọn tên thuốc cần mua" end
    local affordable = price > 0 and floor(bag.carry_money / price) or 1
    if affordable < 1 then
        return carried < 1 and {type = Intent.StopSession, reason_code = Reason.NoMoneyForMedicine}, "Không đủ tiền mua thuốc"
    end
    local amount = max(min(count - carried, affordable, bag.free_cells), 1)
    return {type = Intent.Buy, item_kind = kind, item_name = name, goods_id = set[prefix .. "_goods_id"], amount = amount},
        "Dược Phòng không bán thuốc đã chọn"
end

function Chores.BuyLife(set, bag)
    return %BuyMedicine(set, bag, "hp", Medicine.Life, bag.configured_life_items)
end

function Chores.BuyMana(set, bag)
    return %BuyMedicine(set, bag, "mp", Medicine.Mana, bag.configured_mana_items)
end

-- What comes back with time is waited for.
local Regain = function(isWanted, value, limit, most, text)
    if isWanted and limit >= 1 and limit < most and value <= limit then return WAIT, text end
end

function Chores.RegainLife()
    local set = config.recovery
    return %Regain(set.portal_life_less, me.life, set.portal_life_value, me.life_max, "Chờ sinh lực hồi phục")
end

function Chores.RegainMana()
    local set = config.recovery
    return %Regain(set.portal_mana_less, me.mana, set.portal_mana_value, me.mana_max, "Chờ nội lực hồi phục")
end

local keeper = {service = "repository", window = "storage", words = {"ruong", "kho", "cat do", "gui do"}}
local grocer = {service = "groceries", window = "shop", words = {"tap hoa", "mua ban", "cua hang", "giao dich"}}
local healer = {service = "pharmacy", window = "shop", words = {"thuoc", "duoc pham", "mua ban", "cua hang"}}

-- The client stores any equipment, but sells only what the player does not keep. So selling comes before storing.
Errands = {
    {person = keeper, text = "Thủ Khố: rút tiền", chores = {Chores.Withdraw}},
    {person = grocer, text = "Tạp Hóa: xử lý hậu cần", chores = {Chores.Sell, Chores.Repair, Chores.BuyPortals}},
    {person = healer, text = "Dược Phòng: bổ sung thuốc", chores = {Chores.BuyLife, Chores.BuyMana, Chores.BuyAntidotes}},
    {person = keeper, text = "Thủ Khố: cất đồ", chores = {Chores.Store, Chores.Deposit}},
    {text = "Quay lại bãi train", chores = {Chores.RegainLife, Chores.RegainMana}},
}
