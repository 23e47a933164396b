-- The trip to town and back: the portal, the errands, the ferry. Its step is a function that answers as a rule does.

Trip = {}

local LONGEST_MS, TALKING_DISTANCE = 300000, 80

function Trip.Reset()
    Trip.failures, Trip.staysFull = 0, nil
end

function Trip.End()
    Trip.step = nil
end

local GoOn = function(step)
    Trip.step = step
    Trip.visit = {talks = 0, chore = 1}
    return WAIT
end

-- The next try comes the later, the more have failed.
local Fail = function(why)
    Trip.step, Trip.failures, Trip.trouble = nil, Trip.failures + 1, why
    Pause("trip", min(Trip.failures, 4) * 15000)
    return Walk.Halt() or Ask({type = Intent.CloseWindows}) or WAIT, why
end

-- A full bag that nobody could empty calls for no new trip until a cell has become free.
local IsInNeed = function()
    local set, bag = config.recovery, game.inventory
    return (set.portal_no_life_medicine and bag.life_items < 1)
        or (set.portal_no_mana_medicine and bag.mana_items < 1)
        or (set.portal_inventory_condition and bag.full and not Trip.staysFull)
        or (set.portal_damaged_equipment and bag.worn_durability_percent <= min(set.portal_durability_percent, 99))
        or (set.portal_life_less and me.life <= set.portal_life_value)
        or (set.portal_mana_less and set.portal_mana_value >= 1 and me.mana <= set.portal_mana_value)
        or (set.portal_high_money and set.portal_money_value >= 1 and bag.carry_money >= set.portal_money_value)
        or (config.movement.portal_when_no_money and bag.carry_money < 1)
end

-- --- Speaking to somebody ---

local PlaceOf = function(service)
    return Find(game.services, game.service_count, function(place, name)
        return place.valid and place.role_name == name
    end, service)
end

-- The earlier words count for more.
local BestAnswer = function(words)
    for i = 1, getn(words) do
        local answer = Find(game.ui.dialog_options, game.ui.dialog_option_count, function(option, word)
            return strfind(option.normalized_text, word, 1, 1)
        end, words[i])
        if answer then return answer end
    end
end

-- Walks up to who offers the service, speaks to them and gives the answer that has one of the words.
local Visit = function(service, words)
    local visit, ui, place = Trip.visit, game.ui, %PlaceOf(service)
    if not place then return %Fail("Không tìm thấy NPC trong thành") end
    if IsPending(Intent.Talk) or IsPending(Intent.Answer) or IsPending(Intent.CloseWindows) then return WAIT end

    if ui.dialog_selection_known and visit.talks > 0 then
        local answer = %BestAnswer(words)
        if not answer then return %Fail("NPC không có dịch vụ cần tìm") end
        Pause("talk", 3000)  -- for the server to act on it
        return Ask({type = Intent.Answer, context_epoch = ui.dialog_epoch, option_index = answer.index}) or WAIT
    end
    if ui.dialog_open or ui.shop_open or ui.storage_open then return Ask({type = Intent.CloseWindows}) or WAIT end

    local person = Find(game.npcs, game.npc_count, function(npc, place) return Distance(npc, place) <= 96 end, place)
    if not person or Distance(me, person) > %TALKING_DISTANCE then return Walk.To(person or place, service, 1000) end
    if game.movement.moving or IsPaused("talk") then return Walk.Halt() or WAIT end
    if visit.talks >= 3 then return %Fail("NPC không trả lời") end
    local intent = Ask({type = Intent.Talk, target_token = person.token})
    if intent then visit.talks = visit.talks + 1 end
    return intent or WAIT
end

-- --- The steps, from the last to the first ---

local WalkBack = function()
    local home = Trip.home
    if not Route.Goal() and config.logistics.return_old_place and Distance(me, home) > 96 and not IsPaused("old place") then
        return Walk.To(home, "old place", 60000), "Quay lại bãi train"
    end
    Trip.failures = 0
    Trip.End()
end

local NearestFerry = function()
    local chosen = %PlaceOf("driver" .. config.logistics.driver_index)
    if chosen then return chosen.role_name end
    for number = 1, 4 do
        local place = %PlaceOf("driver" .. number)
        if place and (not chosen or Distance(me, place) < Distance(me, chosen)) then chosen = place end
    end
    return chosen and chosen.role_name
end

local TakeFerry = function()
    if me.map_id == Trip.home.map_id then return %GoOn(%WalkBack) end
    if not config.logistics.go_driver and not config.logistics.go_map then return %Fail("Chưa chọn cách trở lại bãi") end
    Trip.visit.ferry = Trip.visit.ferry or %NearestFerry()
    local intent, trouble = %Visit(Trip.visit.ferry, {MapNames[Trip.home.map_id]})
    return intent, trouble or "Quay lại bãi train"
end

local NextChore = function(errand, visit)
    while visit.chore <= getn(errand.chores) do
        local intent = errand.chores[visit.chore](config.logistics, game.inventory)
        if intent then return intent end
        visit.chore = visit.chore + 1
    end
end

local DoChore = function(intent, window, visit)
    if intent.type == Intent.StopSession then return intent, "Không đủ tiền mua thuốc" end
    intent.context_epoch = game.ui[window .. "_epoch"]
    return AskOfBag(intent, function(result)
        local visit = %visit
        visit.isIgnored = result == Result.TimedOut
        if IsRefusal(result) then visit.chore = visit.chore + 1 end
    end) or WAIT
end

-- Back in the field it would only turn round again.
local LeaveTown = function()
    local set = config.logistics
    Trip.staysFull = game.inventory.full
    if not %IsInNeed() then return %GoOn(%TakeFerry) end
    local lacksName = (set.buy_hp and set.buy_hp_name == "") or (set.buy_mp and set.buy_mp_name == "")
    return %Fail(lacksName and "Chưa chọn tên thuốc cần mua" or "Hậu cần chưa đủ, sẽ thử lại")
end

local RunErrands = function()
    local errand, visit = Errands[Trip.errand], Trip.visit
    if not errand then return %LeaveTown() end
    if visit.isIgnored then return %Fail("NPC không trả lời") end
    if not IsBagSettled() then return WAIT, errand.text end

    local chore, person = %NextChore(errand, visit), errand.person
    if not chore then
        Trip.errand = Trip.errand + 1
        return %GoOn(Trip.step)
    end
    local intent, trouble
    if visit.talks > 0 and game.ui[person.window .. "_open"] then
        intent, trouble = %DoChore(chore, person.window, visit)
    else
        intent, trouble = %Visit(person.service, person.words)
    end
    return intent, trouble or errand.text
end

local TakePortal = function()
    if game.world.in_city then
        Trip.errand = 1
        return config.logistics.logistic_train and %GoOn(%RunErrands) or Trip.End()
    end
    local visit = Trip.visit
    if visit.isIgnored then return %Fail("Không về thành được") end
    return Walk.Halt() or AskOfBag({type = Intent.UseMedicine, item_kind = Medicine.Portal}, function(result)
        local visit = %visit
        visit.isIgnored = IsRefusal(result)
    end) or WAIT, "Về thành"
end

local IsDue = function(home)
    local isAstray = home.map_id ~= me.map_id
    if game.world.in_city then return config.logistics.logistic_train and (isAstray or %IsInNeed()) end
    return game.inventory.town_portals > 0 and (%IsInNeed() or (isAstray and config.movement.return_wrong_map))
end

function Trip.Travel()
    Trip.staysFull = Trip.staysFull and game.inventory.full
    if not Trip.step then
        if IsPaused("trip") then return game.world.in_city and WAIT, Trip.trouble end
        local home = Route.Goal() or Route.Origin() or {x = me.x, y = me.y, map_id = me.map_id}
        if not IsBagSettled() or not %IsDue(home) then return nil end
        Trip.home, Trip.deadline = home, now + %LONGEST_MS
        %GoOn(%TakePortal)
    end
    if now > Trip.deadline then return %Fail("Chuyến về thành quá lâu") end
    return Trip.step()
end
