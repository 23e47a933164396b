-- Asking the client for something, and hearing how it has ended.
--
-- Eight refusals in a row end the script, so nothing is asked for twice at once, and nothing again right after a refusal.

Actions = {}

WAIT = {type = 0}  -- the intent of a rule that is busy: the rules after it get no turn

local RESULT_EVENT, STARTED = 14, 1

local KeyOf = function(type, reason)
    return type * 1000 + (reason or 0)
end

function Actions.Reset()
    Actions.pending = {}    -- by key: who wants to hear the result
    Actions.notBefore = {}  -- by any name: the end of its pause
    Actions.bagChangedAt = 0
end

function Pause(name, ms)
    Actions.notBefore[name] = now + ms
end

function IsPaused(name)
    return Actions.notBefore[name] ~= nil
end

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

-- Trying again soon would end the same way.
function IsRefusal(result)
    return result > Result.RetryLater and result < Result.Cancelled
end

local Hear = function(event)
    if event.type ~= %RESULT_EVENT or event.value4 == %STARTED then return end
    local key, result = %KeyOf(event.value1, event.value3), event.value2
    local action = Actions.pending[key]
    if not action then return end

    Actions.pending[key] = nil
    if action.changesBag then Actions.bagChangedAt = event.timestamp_ms end
    if IsRefusal(result) then Pause(key, 500) end
    if action.onEnd then action.onEnd(result) end
end

-- At the beginning of each tick.
function Actions.CatchUp()
    for name, time in Actions.notBefore do
        if now >= time then Actions.notBefore[name] = nil end
    end
    for i = 1, game.event_count do %Hear(game.events[i]) end
end
