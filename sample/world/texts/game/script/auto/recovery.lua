-- Staying alive, and what to do when that has failed.

Recovery = {}

function Recovery.Revive()
    if me.alive then return nil end
    Trip.Fall()
    if config.combat.stop_when_dead then return {type = Intent.StopSession}, "Nhân vật đã trọng thương" end
    local asks = config.recovery.auto_revive and not config.recovery.lie_still_when_dead and not me.reviving
    return asks and Ask({type = Intent.Revive}) or WAIT, "Trọng thương"
end

-- The percentage counts unless the amount can tell full from low.
local IsLow = function(value, most, amount, percent)
    local byAmount = amount >= 1 and amount < most
    return value < most and value <= (byAmount and amount or floor(most * percent / 100))
end

local Drink = function(kind, carried, delay)
    local name = "medicine " .. kind
    if carried < 1 or IsPaused(name) then return nil end
    return AskOfBag({type = Intent.UseMedicine, item_kind = kind}, function(result)
        if result == Result.Done or IsRefusal(result) then Pause(%name, %delay >= 1 and %delay or 3000) end
    end)
end

function Recovery.Drink()
    local set, bag = config.recovery, game.inventory
    local needsLife = set.life_auto and %IsLow(me.life, me.life_max, set.life_amount, set.life_percent)
    local needsRoom = set.eat_blood_when_full and bag.full and me.life < me.life_max
    local needsMana = set.mana_auto and %IsLow(me.mana, me.mana_max, set.mana_amount, set.mana_percent)
    return ((needsLife or needsRoom) and %Drink(Medicine.Life, bag.life_items, set.life_delay_ms))
        or (needsMana and %Drink(Medicine.Mana, bag.mana_items, set.mana_delay_ms))
        or (set.anti_poison and me.poison_time > 0 and %Drink(Medicine.Antidote, bag.antidotes, 0)),
        "Dùng thuốc"
end

function Recovery.BoostExperience()
    if not config.recovery.enchase_exp or me.experience_time ~= 0 or IsPaused("boost") or IsWindowOpen() then return nil end
    Pause("boost", 5000)
    local item = Find(game.inventory.items, game.inventory.item_count, function(item)
        return item.experience_item and item.usable_place
    end)
    return item and AskOfBag({type = Intent.UseItem, reason_code = Reason.Experience, target_token = item.token})
end
