-- Asking the client for something, and hearing how it has ended. Nothing is asked for twice at once, nor again right after a
-- refusal.

Actions = {}

WAIT = {type = 0}  -- the intent of a rule that is busy: the rules after it get no turn

local RESULT_EVENT, STARTED = 14, 1
local MOST_REFUSALS = 6  -- eight in a row would end the session

local KeyOf = function(type, reason)
    return type * 1000 + (reason or 0)
end

function Actions.Reset()
    Actions.pending = {}  -- by key: who wants to hear the result
    Actions.pauses = {}   -- by any name
    Actions.bagChangedAt, Actions.refusals = 0, 0
end

-- --- Pauses ---

function Pause(name, ms)
    Actions.pauses[name] = {till = now + ms, kept = now + ms}
end

-- For what was refused or is out of reach. When that happens again before long, it is left for twice the time, up to eight
-- times the first.
function LayAside(name, ms)
    ms = ms or 30000
    local last = Actions.pauses[name]
    local length = last and last.aside and min(last.aside * 2, ms * 8) or ms
    Actions.pauses[name] = {till = now + length, kept = now + length * 4, aside = length}
end

function IsPaused(name)
    local pause = Actions.pauses[name]
    return pause and now < pause.till
end

function Actions.TakeUpAgain()
    for name, pause in Actions.pauses do
        if pause.aside then Actions.pauses[name] = nil end
    end
end

-- --- Requests ---

function IsPending(type, reason)
    return Actions.pending[%KeyOf(type, reason)] ~= nil
end

-- The intent, which the tick must then return; nil while its like is under way or pauses. `onEnd` gets the result.
function Ask(intent, onEnd)
    local key = %KeyOf(intent.type, intent.reason_code)
    if Actions.pending[key] or IsPaused(key) then return nil end
    Actions.pending[key] = {onEnd = onEnd}
    return intent
end

-- The same for what changes the bag. One such thing goes at a time, and the snapshot's counts must have caught up with the last.
function AskOfBag(intent, onEnd)
    local asked = IsBagSettled() and Ask(intent, onEnd)
    if asked then Actions.pending[%KeyOf(intent.type, intent.reason_code)].changesBag = 1 end
    return asked
end

function IsBagSettled()
    for key, action in Actions.pending do
        if action.changesBag then return nil end
    end
    return game.inventory_sample_ms >= Actions.bagChangedAt
end

-- A change of the character's own state, which is waited for. Nil while it has been refused.
function Change(intent)
    local name = "change " .. intent.type .. " " .. intent.desired_state
    if IsPaused(name) then return nil end
    return Ask(intent, function(result)
        if IsRefusal(result) then LayAside(%name, 10000) end
    end) or WAIT
end

-- Trying again soon would end the same way.
function IsRefusal(result)
    return result > Result.RetryLater and result < Result.Cancelled
end

local Hear = function(event)
    if event.type ~= %RESULT_EVENT then return end
    local key, result = %KeyOf(event.value1, event.value3), event.value2
    if result <= Result.AlreadySo then Actions.refusals = 0 end
    if IsRefusal(result) then Actions.refusals = Actions.refusals + 1 end
    local action = Actions.pending[key]
    if event.value4 == %STARTED or not action then return end

    Actions.pending[key] = nil
    if action.changesBag then Actions.bagChangedAt = event.timestamp_ms end
    if IsRefusal(result) then Pause(key, 500) end
    if action.onEnd then action.onEnd(result) end
end

-- At the beginning of each tick.
function Actions.CatchUp()
    for name, pause in Actions.pauses do
        if now >= pause.kept then Actions.pauses[name] = nil end
    end
    for i = 1, game.event_count do %Hear(game.events[i]) end
end

-- Each refusal may have been another thing's. What cannot be refused then ends the row.
function Actions.Appease()
    return Actions.refusals >= %MOST_REFUSALS and {type = Intent.TeamFlag, context_epoch = game.team.epoch}
end
