-- Picking things up.

Loot = {}

local Kind = {Everything = 0, ItemsAndMoney = 1, Equipment = 2, Jewelry = 3}  -- of `pick_all_type`

local IsOfChosenKind = function(thing, set)
    if set.pick_all_type == %Kind.Equipment then return Has(thing, LootFlag.Equipment) end
    return set.pick_all_type ~= %Kind.Jewelry or Has(thing, LootFlag.Jewelry)
end

local HasWantedName = function(thing, set)
    return set.pick_quest_by_name and Has(thing, LootFlag.WantedName)
end

-- Its attributes show only in the bag. The client then throws it away again, unless a rule of the player's holds.
local NeedsInspection = function(thing, set)
    return set.attribute_pickup and Has(thing, LootFlag.Inspectable) and not %HasWantedName(thing, set)
end

local PassesAdvancedFilter = function(thing, set)
    return set.pick_trash
        or (set.keep_purple and Has(thing, LootFlag.Blue))
        or (set.keep_by_series and Has(thing, LootFlag.Precious))
        or (set.keep_by_level and thing.color >= set.keep_level_min and thing.color <= set.keep_level_max)
end

local IsAllowed = function(thing, set)
    if set.skip_by_name and Has(thing, LootFlag.SkippedName) then return nil end
    if set.attribute_pickup and Has(thing, LootFlag.Discarded) then return nil end
    if %HasWantedName(thing, set) then return 1 end
    if %NeedsInspection(thing, set) then return %IsOfChosenKind(thing, set) end
    if set.advanced_filter and set.skip_purple and Has(thing, LootFlag.Blue) then return nil end
    if set.pick_blue_only then return Has(thing, LootFlag.Blue) end
    if set.pick_all then return %IsOfChosenKind(thing, set) end
    if Has(thing, LootFlag.Money) then return set.pick_filter or set.pick_all_type == %Kind.Everything end
    return set.pick_filter
        or (set.advanced_filter and %PassesAdvancedFilter(thing, set))
        or (set.pick_jewelry and Has(thing, LootFlag.Jewelry))
        or (set.pick_price and thing.money_value >= set.price_min)
        or (set.pick_level and thing.color >= set.level_min)
end

local IsWorthIt = function(thing, set)
    local isInReach = Distance(me, thing) < set.pickup_distance or (set.follow_target and not Support.LeadsBackFrom(thing))
    return isInReach and Has(thing, LootFlag.Fits) and not IsPaused("loot " .. thing.stable_id) and %IsAllowed(thing, set)
end

-- The client runs straight at a thing, so the way round an obstacle comes first.
local IsBehindSomething = function(thing)
    local distance = Distance(me, thing)
    return distance > 100 and not AutoProbeMove(thing.x, thing.y, min(distance - 48, 512))
end

function Loot.PickUp()
    local set, text = config.loot, "Nhặt đồ"
    if IsPending(Intent.PickUp) or IsPending(Intent.PickUp, Reason.Inspect) then return WAIT, text end
    local thing = set.enabled and (me.fight_mode or set.pick_in_town) and Find(game.pickups, game.pickup_count, %IsWorthIt, set)
    if not thing then return nil end

    local name = "loot " .. thing.stable_id
    if %IsBehindSomething(thing) then return Walk.To(thing, name, 60000), text end
    local reason = %NeedsInspection(thing, set) and Reason.Inspect
    return AskOfBag({type = Intent.PickUp, reason_code = reason, target_token = thing.token}, function(result)
        -- The list on the ground is a little behind, so what was taken may still stand in it.
        if result == Result.Done then return Pause(%name, 1000) end
        if result ~= Result.RetryLater then LayAside(%name, 20000) end
    end) or WAIT, text
end
