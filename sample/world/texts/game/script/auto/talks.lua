-- Speaking to one person, as often as the player likes and with the same answers each time. Of the thing that the player names,
-- pieces are bought in the shop that opens, and those in the bag are used.

Talks = {}

local TEXT, TALKING_DISTANCE, SERVER_MS = "Nói chuyện với NPC", 80, 1500

function Talks.Reset()
    Talks.count, Talks.level, Talks.bought = 0, 1, 0
end

-- A piece counts from the moment it is asked for: with new settings its arrival may go unheard.
local Buy = function(set)
    if not set.buy_item or set.item_name == "" or Talks.bought >= set.buy_count or IsPaused("purchase") then return nil end
    local intent = AskOfBag({type = Intent.BuyNamed, context_epoch = game.ui.shop_epoch, item_name = set.item_name, amount = 1},
        function(result)
            if result ~= Result.Done then Talks.bought = Talks.bought - 1 end
            if IsRefusal(result) then LayAside("purchase") end
        end)
    if intent then Talks.bought = Talks.bought + 1 end
    return intent or WAIT
end

local Use = function(set)
    if not set.use_item or set.item_name == "" or IsPaused("use") then return nil end
    local item = Find(game.inventory.items, game.inventory.item_count, function(item, name)
        return item.genre ~= 0 and item.usable_place and item.normalized_name == name
    end, set.normalized_item_name)
    return item and AskOfBag({type = Intent.UseNamed, target_token = item.token}, function(result)
        if IsRefusal(result) then LayAside("use") end
    end)
end

-- Whatever is open and has no answer left to give is closed.
local Answer = function(set)
    if IsPaused("answer") then return nil end
    local ui = game.ui
    local answer = set.click_menu and ui.dialog_open and ui.dialog_selection_known and set.menu_path[Talks.level]
    if not answer or answer >= ui.dialog_option_count then
        return Ask({type = Intent.CloseWindows}, function() Talks.isOpen = nil end)
    end
    local intent = Ask({type = Intent.Answer, context_epoch = ui.dialog_epoch, option_index = answer})
    if intent then
        Talks.level = Talks.level + 1
        Pause("answer", set.click_speed_ms)
        Pause("talk", max(%SERVER_MS, set.click_speed_ms))
    end
    return intent
end

local Begin = function(set, person)
    local intent = Ask({type = Intent.Talk, target_token = person.token}, function(result)
        if IsRefusal(result) then LayAside("person") end
    end)
    if intent then
        Talks.count, Talks.level, Talks.isOpen = Talks.count + 1, 1, 1
        Pause("answer", set.click_speed_ms)
        Pause("talk", set.click_speed_ms)
    end
    return intent
end

function Talks.Hold()
    local set, ui, person = config.npc, game.ui, game.support.npc_target
    if not set.enabled then return nil end
    if IsPending(Intent.Talk) or IsPending(Intent.Answer) or IsPending(Intent.CloseWindows) then return WAIT, %TEXT end
    local shopping = ui.shop_open and %Buy(set)
    if shopping then return shopping, %TEXT end
    if IsWindowOpen() then
        if Talks.isOpen then return %Answer(set) or WAIT, %TEXT end
        return nil  -- the player has opened it
    end
    if not IsPaused("talk") then Talks.isOpen = nil end
    local isOver = Talks.count >= max(set.click_repeat, 1) or not person.found or IsPaused("person")
        or (Distance(me, person) > %TALKING_DISTANCE and Support.LeadsBackFrom(person))
    if isOver then return %Use(set), %TEXT end

    if Distance(me, person) > %TALKING_DISTANCE then return Walk.To(person, "person"), %TEXT end
    if game.movement.moving or IsPaused("talk") then return Walk.Halt() or WAIT, %TEXT end
    return %Begin(set, person) or WAIT, %TEXT
end
