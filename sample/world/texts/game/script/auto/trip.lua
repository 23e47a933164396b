-- The trip to town and back: the portal, the errands, the ferry, the way to the old place. Its step, until the ferry has
-- arrived, is a function that answers as a rule does.

Trip = {visit = {}}

local PATIENCE_MS, TALKING_DISTANCE, MOST_VISITS = 120000, 80, 3
local OPEN = 1  -- the answer of a visit once the window is open
local NOT_OFFERED = "NPC không có dịch vụ cần tìm"

-- By chore: why it has not met its need, which then calls for no other trip until it has been met once. If nobody has answered
-- it does so again at the time in `again`. The reasons are kept by "ferry" too.
function Trip.Reset()
    Trip.why, Trip.again = {}, {}
end

function Trip.End()
    Trip.step, Trip.home = nil, nil
end

-- Who dies may be taken to a town, perhaps some time after the revival, and belongs where it fell.
function Trip.Fall()
    if game.world.in_city then return nil end
    Trip.fallen = Trip.home or {x = me.x, y = me.y, map_id = me.map_id}
    Pause("fallen", 15000)
end

-- --- What calls for a trip ---

-- Each with the last chore that may meet it, and perhaps one before that.
local Needs = {
    {text = "hết thuốc sinh lực", chore = Chores.BuyLife, holds = function(set, bag)
        return set.portal_no_life_medicine and bag.life_items < 1
    end},
    {text = "hết thuốc nội lực", chore = Chores.BuyMana, holds = function(set, bag)
        return set.portal_no_mana_medicine and bag.mana_items < 1
    end},
    {text = "túi đầy", chore = Chores.Store, before = Chores.Sell, holds = function(set, bag)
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
    {text = "sinh lực thấp", chore = Chores.RegainLife, holds = Chores.RegainLife},
    {text = "nội lực thấp", chore = Chores.RegainMana, holds = Chores.RegainMana},
}

local Holds = function(need)
    return need.holds(config.recovery, game.inventory)
end

local IsAnyDue = function()
    return Find(%Needs, getn(%Needs), function(need, Holds) return Holds(need) and not Trip.why[need.chore] end, %Holds)
end

local ForgetMet = function()
    for i = 1, getn(%Needs) do
        local need = %Needs[i]
        local again = need.before and Trip.again[need.before] or Trip.again[need.chore]
        if not %Holds(need) or (again and now >= again) then Trip.why[need.chore] = nil end
    end
end

-- With what was left undone, as far as the status line has room.
local Tell = function(text)
    for i = 1, getn(%Needs) do
        local need = %Needs[i]
        local why = Trip.why[need.chore]
        if why and %Holds(need) and strlen(text) < 250 then text = text .. "; " .. need.text .. ": " .. why end
    end
    return text
end

-- --- Speaking to somebody ---

local NewVisit = function(number)
    Trip.visit = {number = number, leftover = Trip.visit.otherwise}
    return WAIT
end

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

-- `otherwise` is why the visit is in vain if no window opens.
local AwaitWindow = function(otherwise)
    Trip.visit.otherwise = otherwise
    Pause("talk", 3000)
end

-- Walks up to a person, speaks to them and gives the answer that has one of their words. Nil: in vain, and why.
local Speak = function(person)
    local visit, ui, place = Trip.visit, game.ui, %PlaceOf(person.service)
    if visit.otherwise and ui[person.window .. "_open"] then return %OPEN end
    if IsPending(Intent.Talk) or IsPending(Intent.Answer) or IsPending(Intent.CloseWindows) then return WAIT end
    if ui.dialog_selection_known and visit.otherwise then
        local answer = %BestAnswer(person.words)
        if not answer then return nil, %NOT_OFFERED end
        %AwaitWindow("NPC không trả lời")
        return Ask({type = Intent.Answer, context_epoch = ui.dialog_epoch, option_index = answer.index}) or WAIT
    end
    if IsWindowOpen() then return Ask({type = Intent.CloseWindows}) or WAIT end
    if visit.otherwise then return IsPaused("talk") and WAIT, visit.otherwise end

    if not place then return nil, "không tìm thấy NPC trong thành" end
    local way = person.service .. visit.number
    if IsPaused(way) then return nil, "không có đường tới NPC" end
    local npc = Find(game.npcs, game.npc_count, function(npc, place) return Distance(npc, place) <= 96 end, place)
    if Distance(me, npc or place) > %TALKING_DISTANCE then return Walk.To(npc or place, way, 1000) end
    if game.movement.moving then return Walk.Halt() or WAIT end
    %AwaitWindow(npc and "NPC không trả lời" or "không tìm thấy NPC trong thành")
    return npc and Ask({type = Intent.Talk, target_token = npc.token}) or WAIT
end

-- The same, but a visit that is in vain is followed by the next, up to the last.
local Visit = function(person)
    local visit, answer, why = Trip.visit, nil, "NPC không trả lời"
    visit.till = visit.till or now + %PATIENCE_MS
    if now <= visit.till then answer, why = %Speak(person) end
    if answer or visit.number == %MOST_VISITS then return answer, why end
    return %NewVisit(visit.number + 1)
end

-- --- The steps, from the last to the first ---

-- A rule of its own, after those that fight: the way may be long, and through monsters.
function Trip.WalkBack()
    local home, belongsElsewhere = Trip.home, Route.Goal() or game.support.follow_target.found
    if not home or me.map_id ~= home.map_id or Distance(me, home) <= 96 or IsPaused("old place") or belongsElsewhere then
        return Trip.End()
    end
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

local TakeFerry = function()
    if me.map_id == Trip.home.map_id then
        Trip.step = nil  -- on with Trip.WalkBack
        return nil
    end
    if not game.world.in_city then return Trip.End() end
    local set = config.logistics
    if not (set.return_old_place or set.go_driver or set.go_map) then return WAIT, "Chưa chọn cách trở lại bãi" end
    if IsPaused("ferry") then return WAIT, Trip.why.ferry end

    Trip.ferry = Trip.ferry or %NearestFerry()
    local answer, why = %Visit({service = Trip.ferry, window = "ferry", words = {MapNames[Trip.home.map_id]}})
    if answer then return answer, "Quay lại bãi train" end
    LayAside("ferry", 15000)
    Trip.why.ferry = "Không trở lại bãi được: " .. why
    return %NewVisit(1), Trip.why.ferry
end

-- The chore is over. If its need still holds, that is why.
function Trip.Finish(chore, why, again)
    Trip.why[chore], Trip.again[chore] = why, again
    Trip.chore = Trip.chore + 1
    return WAIT
end

local DoChore = function(chore, intent, why, window)
    intent.context_epoch = game.ui[window .. "_epoch"]
    return AskOfBag(intent, function(result)
        if result == Result.Done then Trip.visit.till = nil end
        if result == Result.TimedOut or result == Result.WrongWindow then
            Trip.visit.till = 0
        elseif IsRefusal(result) then
            local full = %window == "storage" and "rương đã đầy hay đồ không cất được" or "không còn chỗ"
            Trip.Finish(%chore, result == Result.NoRoom and full or %why)
        end
    end) or WAIT
end

local RunErrands = function()
    local errand = Errands[Trip.errand]
    if not IsBagSettled() then return WAIT, errand and errand.text end
    if not errand or not game.world.in_city then
        Trip.step = %TakeFerry
        return %NewVisit(1), "Quay lại bãi train"
    end
    local chore = errand.chores[Trip.chore]
    if not chore then
        Trip.errand, Trip.chore = Trip.errand + 1, 1
        return %NewVisit(1), errand.text
    end

    local intent, why = chore(config.logistics, game.inventory)
    if not intent then
        Trip.Finish(chore, why)
        return Trip.step()
    end
    if intent == WAIT or intent.type == Intent.StopSession then return intent, why end
    local answer, trouble = %Visit(errand.person)
    if answer == %OPEN then answer = %DoChore(chore, intent, why, errand.person.window) end
    if answer then return answer, errand.text end

    local mayAnswer = trouble ~= %NOT_OFFERED and %PlaceOf(errand.person.service)
    Trip.Finish(chore, trouble, mayAnswer and now + 600000)
    -- Only this chore had no answer: the person's window was open.
    return Trip.visit.till == 0 and %NewVisit(1) or WAIT, errand.text
end

local TakePortal = function()
    if game.world.in_city then
        Trip.step, Trip.errand, Trip.chore, Trip.ferry = %RunErrands, 1, 1, nil
        if config.logistics.logistic_train then return %NewVisit(1), "Về thành" end
        for i = 1, getn(%Needs) do Trip.why[%Needs[i].chore] = "chưa bật tự về thành lo hậu cần" end
        return Trip.End()
    end
    if IsPaused("portal") then return Trip.End() end
    return Walk.Halt() or AskOfBag({type = Intent.UseMedicine, item_kind = Medicine.Portal}, function(result)
        if IsRefusal(result) then LayAside("portal", 15000) end
    end) or WAIT, "Về thành"
end

local IsDue = function(home)
    local isAstray = home.map_id ~= me.map_id
    if game.world.in_city then return config.logistics.logistic_train and (isAstray or %IsAnyDue()) end
    local canLeave = game.inventory.town_portals > 0 and not IsPaused("portal")
    return canLeave and (%IsAnyDue() or (isAstray and config.movement.return_wrong_map))
end

function Trip.Travel()
    if not Trip.step then
        %ForgetMet()
        -- Whom the player has steered to a town stays there.
        local isVisitor = isInterrupted and game.world.in_city
        local home = not isVisitor and Route.Goal() or Route.Origin() or (IsPaused("fallen") and Trip.fallen)
            or {x = me.x, y = me.y, map_id = me.map_id}
        if not IsBagSettled() or not %IsDue(home) then return nil end
        Trip.step, Trip.home = %TakePortal, home
    end

    -- What the last visit has left open is closed. Any other window is the player's.
    local visit = Trip.visit
    visit.leftover = visit.leftover and IsWindowOpen()
    if visit.leftover then return Ask({type = Intent.CloseWindows}) or WAIT, Trip.text end
    local intent, text = Trip.step()
    Trip.text = text and %Tell(text)
    return intent, Trip.text
end
