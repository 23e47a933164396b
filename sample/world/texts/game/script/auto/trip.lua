-- The trip to town and back: the portal, the errands, the ferry. Its step is a function that answers as a rule does.

Trip = {}

local PATIENCE_MS, TALKING_DISTANCE, MOST_VISITS = 120000, 80, 3

function Trip.Reset()
    Trip.undone = {}  -- by need: why the last trip has not met it
end

function Trip.End()
    Trip.step = nil
end

-- --- What calls for a trip ---

local IsBelow = function(value, limit, most)
    return limit >= 1 and limit < most and value <= limit
end

-- Each with the chore that meets it. Those without one pass with time.
local Needs = {
    {text = "hết thuốc sinh lực", chore = Chores.BuyLife, holds = function(set, bag)
        return set.portal_no_life_medicine and bag.life_items < 1
    end},
    {text = "hết thuốc nội lực", chore = Chores.BuyMana, holds = function(set, bag)
        return set.portal_no_mana_medicine and bag.mana_items < 1
    end},
    {text = "túi đầy", chore = Chores.Sell, holds = function(set, bag)
        return set.portal_inventory_condition and bag.full
    end},
    {text = "trang bị sắp hỏng", chore = Chores.Repair, holds = function(set, bag)
        return set.portal_damaged_equipment and bag.worn_durability_percent <= min(set.portal_durability_percent, 99)
    end},
    {text = "mang nhiều tiền", chore = Chores.Deposit, holds = function(set, bag)
        return set.portal_high_money and set.portal_money_value >= 1 and bag.carry_money >= set.portal_money_value
    end},
    {text = "hết tiền", chore = Chores.Withdraw, holds = function(set, bag)
        return config.movement.portal_when_no_money and bag.carry_money < 1
    end},
    {text = "Chờ sinh lực hồi phục", holds = function(set)
        return set.portal_life_less and %IsBelow(me.life, set.portal_life_value, me.life_max)
    end},
    {text = "Chờ nội lực hồi phục", holds = function(set)
        return set.portal_mana_less and %IsBelow(me.mana, set.portal_mana_value, me.mana_max)
    end},
}

local Holds = function(need)
    return need.holds(config.recovery, game.inventory)
end

local NextNeed = function()
    return Find(%Needs, getn(%Needs), function(need, Holds) return Holds(need) and not Trip.undone[need] end, %Holds)
end

-- What has been met once counts again.
local ForgetMet = function()
    for need, why in Trip.undone do
        if not %Holds(need) then Trip.undone[need] = nil end
    end
end

-- With what was left undone, as far as the status line has room.
local Tell = function(text)
    for i = 1, getn(%Needs) do
        local need = %Needs[i]
        local why = Trip.undone[need]
        if why and strlen(text) < 250 then text = text .. "; " .. need.text .. ": " .. why end
    end
    return text
end

-- --- Getting on ---

local NewVisit = function(number)
    Trip.visit = {number = number, since = now}
    return WAIT
end

local GoOn = function(step)
    Trip.step = step
    return %NewVisit(1)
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

-- A visit that comes to nothing is followed by the next. Once the last one has, the answer is why.
local Trouble = function()
    local visit = Trip.visit
    if now > visit.since + %PATIENCE_MS then visit.trouble = "NPC không trả lời" end
    if not visit.trouble or visit.number == %MOST_VISITS then return visit.trouble end
    %NewVisit(visit.number + 1)
end

local GiveUp = function(why)
    Trip.visit.trouble = why
    return WAIT
end

-- `otherwise` is the trouble if no window opens.
local AwaitWindow = function(otherwise)
    Trip.visit.otherwise = otherwise
    Pause("talk", 3000)
end

-- Walks up to who offers the service, speaks to them and gives the answer that has one of the words.
local Visit = function(service, words)
    local visit, ui, place = Trip.visit, game.ui, %PlaceOf(service)
    if IsPending(Intent.Talk) or IsPending(Intent.Answer) or IsPending(Intent.CloseWindows) then return WAIT end
    if ui.dialog_selection_known and visit.otherwise then
        local answer = %BestAnswer(words)
        if not answer then return %GiveUp("NPC không có dịch vụ cần tìm") end
        %AwaitWindow("NPC không trả lời")
        return Ask({type = Intent.Answer, context_epoch = ui.dialog_epoch, option_index = answer.index}) or WAIT
    end
    if IsWindowOpen() then return Ask({type = Intent.CloseWindows}) or WAIT end
    if visit.otherwise then return IsPaused("talk") and WAIT or %GiveUp(visit.otherwise) end

    if not place then return %GiveUp("không tìm thấy NPC trong thành") end
    local way = service .. visit.number
    if IsPaused(way) then return %GiveUp("không có đường tới NPC") end
    local person = Find(game.npcs, game.npc_count, function(npc, place) return Distance(npc, place) <= 96 end, place)
    if Distance(me, person or place) > %TALKING_DISTANCE then return Walk.To(person or place, way, 1000) end
    if game.movement.moving then return Walk.Halt() or WAIT end
    %AwaitWindow(person and "NPC không trả lời" or "không tìm thấy NPC trong thành")
    return person and Ask({type = Intent.Talk, target_token = person.token}) or WAIT
end

-- --- The steps, from the last to the first ---

local WalkBack = function()
    local home = Trip.home
    local isBack = me.map_id ~= home.map_id or Distance(me, home) <= 96 or IsPaused("old place")
    if isBack or Route.Goal() then return Trip.End() end
    return Walk.To(home, "old place", 60000), %Tell("Quay lại bãi train")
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

-- The last window is still open.
local Rest = function(why)
    return IsWindowOpen() and Ask({type = Intent.CloseWindows}) or WAIT, %Tell(why)
end

local TakeFerry = function()
    if me.map_id == Trip.home.map_id then return %GoOn(%WalkBack) end
    if not game.world.in_city then return Trip.End() end
    local set = config.logistics
    if not (set.return_old_place or set.go_driver or set.go_map) then return %Rest("Chưa chọn cách trở lại bãi") end
    if IsPaused("ferry") then
        %NewVisit(1)
        return %Rest(Trip.trouble)
    end
    local trouble = %Trouble()
    if trouble then
        Trip.trouble = "Không trở lại bãi được: " .. trouble
        LayAside("ferry", 15000)
        return %Rest(Trip.trouble)
    end
    Trip.ferry = Trip.ferry or %NearestFerry()
    return %Visit(Trip.ferry, {MapNames[Trip.home.map_id]}), %Tell("Quay lại bãi train")
end

-- What still holds would only turn the character round in the field.
local NoteUndone = function(otherwise)
    for i = 1, getn(%Needs) do
        local need = %Needs[i]
        if need.chore and %Holds(need) then Trip.undone[need] = Trip.why[need.chore] or otherwise end
    end
end

local LeaveTown = function()
    if IsWindowOpen() then return Ask({type = Intent.CloseWindows}) or WAIT end
    %NoteUndone()
    local need = %NextNeed()
    if need and not need.chore then return %Rest(need.text) end
    return %GoOn(%TakeFerry), %Tell("Quay lại bãi train")
end

-- The next thing to ask for, with its chore and what to tell the player if that is refused.
local NextIntent = function(chores)
    while Trip.chore <= getn(chores) do
        local chore = chores[Trip.chore]
        local intent, why = chore(config.logistics, game.inventory)
        if intent then return intent, chore, why end
        Trip.why[chore] = Trip.why[chore] or why
        Trip.chore = Trip.chore + 1
    end
end

local DoChore = function(intent, chore, why, window)
    intent.context_epoch = game.ui[window .. "_epoch"]
    return AskOfBag(intent, function(result)
        local visit = Trip.visit
        if result == Result.Done then visit.since = now end
        if result == Result.TimedOut or result == Result.WrongWindow then
            visit.trouble = "NPC không trả lời"
        elseif IsRefusal(result) then
            Trip.why[%chore] = result == Result.NoRoom and "không còn chỗ" or %why
            Trip.chore = Trip.chore + 1
        end
    end) or WAIT
end

local RunErrands = function()
    local errand = Errands[Trip.errand]
    if not game.world.in_city then return Trip.End() end
    if not IsBagSettled() then return WAIT, errand and errand.text end
    if not errand then return %LeaveTown() end

    local intent, chore, why = %NextIntent(errand.chores)
    local trouble = intent and %Trouble()
    if not intent or trouble then
        for i = Trip.chore, getn(errand.chores) do Trip.why[errand.chores[i]] = trouble end
        Trip.errand, Trip.chore = Trip.errand + 1, 1
        return %GoOn(Trip.step), errand.text
    end
    if intent.type == Intent.StopSession then return intent, "Không đủ tiền mua thuốc" end

    local person = errand.person
    local isServed = Trip.visit.otherwise and game.ui[person.window .. "_open"]
    return isServed and %DoChore(intent, chore, why, person.window) or %Visit(person.service, person.words), errand.text
end

local TakePortal = function()
    if game.world.in_city then
        Trip.errand, Trip.chore, Trip.why, Trip.ferry = 1, 1, {}, nil
        if config.logistics.logistic_train then return %GoOn(%RunErrands), "Về thành" end
        %NoteUndone("chưa bật tự về thành lo hậu cần")
        return Trip.End()
    end
    if IsPaused("portal") then return Trip.End() end
    return Walk.Halt() or AskOfBag({type = Intent.UseMedicine, item_kind = Medicine.Portal}, function(result)
        if IsRefusal(result) then LayAside("portal", 15000) end
    end) or WAIT, "Về thành"
end

local IsDue = function(home)
    local isAstray = home.map_id ~= me.map_id
    if game.world.in_city then return config.logistics.logistic_train and (isAstray or %NextNeed()) end
    local canLeave = game.inventory.town_portals > 0 and not IsPaused("portal")
    return canLeave and (%NextNeed() or (isAstray and config.movement.return_wrong_map))
end

function Trip.Travel()
    %ForgetMet()
    if not Trip.step then
        local home = Route.Goal() or Route.Origin() or {x = me.x, y = me.y, map_id = me.map_id}
        if not IsBagSettled() or not %IsDue(home) then return nil end
        Trip.home = home
        %GoOn(%TakePortal)
    end
    return Trip.step()
end
