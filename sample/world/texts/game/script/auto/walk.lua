-- Getting somewhere. The client searches the way round obstacles and watches the walk.

Walk = {}

local Move = function(point, reason, onEnd)
    return Ask({type = Intent.MoveTo, reason_code = reason, map_id = me.map_id, x = point.x, y = point.y}, onEnd)
end

-- While it walks the character can use no skill and take no other goal. Nil: it does not walk.
function Walk.Halt()
    return IsPending(Intent.MoveTo, Reason.LongWalk) and (%Move(me, Reason.Halt) or WAIT)
end

-- Without a way there `name` is laid aside.
function Walk.To(point, name, ms)
    if IsPending(Intent.MoveTo, Reason.LongWalk) then
        return Distance(Walk.goal, point) > 64 and Walk.Halt() or WAIT
    end
    local leader = Support.Leader()
    Walk.goal, Walk.name = {x = point.x, y = point.y}, name
    Walk.leader = leader and {x = leader.x, y = leader.y}  -- where he stood when it set out
    return %Move(point, Reason.LongWalk, function(result)
        if IsRefusal(result) then LayAside(%name, %ms) end
    end) or WAIT
end

-- A few steps straight away from a point. Nil: something is in the way, or somebody would lead it back.
function Walk.AwayFrom(point, steps)
    local scale = steps / max(Distance(me, point), 1)
    local goal = {x = floor(me.x + (me.x - point.x) * scale), y = floor(me.y + (me.y - point.y) * scale)}
    return not Support.LeadsBackFrom(goal) and AutoProbeMove(goal.x, goal.y, steps - 16) and %Move(goal, Reason.Retreat)
end
