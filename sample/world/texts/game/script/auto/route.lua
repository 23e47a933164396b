-- Where the character belongs: on the player's route, or near the point where it began.

Route = {index = 1, rounds = 0}

local NEAR = 96
local WANDER = {{96, 0}, {64, 64}, {0, 96}, {-64, 64}, {-96, 0}, {-64, -64}, {0, -96}, {64, -64}}

local Points = function()
    local set = config.movement
    return set.route_enabled and set.route[1] and set.route
end

-- The point that it is heading for, with its map. Nil without a route.
function Route.Goal()
    local points = %Points()
    if not points then return nil end
    if Route.index > getn(points) then Route.index = 1 end
    local point = points[Route.index]
    local offset = config.movement.wander_around_route and %WANDER[mod(Route.index + Route.rounds, 8) + 1] or {0, 0}
    local map = point.map_id > 0 and point.map_id or config.movement.route_map_id
    return {x = point.x + offset[1], y = point.y + offset[2], map_id = map > 0 and map or me.map_id}
end

-- Where the player lets go of the stick the client notes a new origin, but none in town. A trip that he has held up keeps
-- the old one, unless he has led it to yet another map.
function Route.Origin()
    local movement, kept = game.movement, Route.kept
    if kept and not game.world.in_city and kept.map_id ~= me.map_id then Route.kept = nil end
    return Route.kept
        or (movement.has_origin and {x = movement.origin_x, y = movement.origin_y, map_id = movement.origin_map_id})
end

-- The point to fight around, if there is one on this map. On the way back from town it fights wherever it is, until it has
-- come to its circle.
function Route.Centre()
    local origin = config.combat.vicinity_enabled and Route.Origin()
    if not origin or origin.map_id ~= me.map_id then return nil end
    return (not Trip.home or Distance(me, origin) <= config.combat.vicinity_radius) and origin
end

function Route.AllowsFighting()
    local set, goal = config.movement, Route.Goal()
    return not goal or (set.attack_on_route and (set.attack_while_moving or Distance(me, goal) <= %NEAR))
end

local Mount = function()
    return config.movement.ride_on_move and me.has_horse and not me.riding and Change({type = Intent.SetRide, desired_state = 1})
end

function Route.Walk()
    if Support.Leader() then return nil end
    local centre, goal = Route.Centre(), Route.Goal()
    if centre then
        return Distance(me, centre) > 64 and not IsPaused("centre") and Walk.To(centre, "centre"), "Về điểm giữa"
    end
    if not goal or goal.map_id ~= me.map_id then return nil end

    local count, name = getn(%Points()), "point " .. Route.index
    local text = format("Đi tới điểm %d/%d", Route.index, count)
    if Distance(me, goal) > config.movement.route_arrival_radius and not IsPaused(name) then
        return %Mount() or Walk.To(goal, name), text
    end
    if Route.index < count then
        Route.index = Route.index + 1
    elseif config.movement.circular_route then
        Route.index, Route.rounds = 1, Route.rounds + 1
    end
end

-- For the maps: the rest of the route. The client also looks out for enemies in the direction of its next point.
function Route.PreviewAndHint()
    local goal = Route.Goal()
    if not goal or goal.map_id ~= me.map_id then return nil end
    local points = %Points()
    local last = getn(points)
    return {x = points[last].x, y = points[last].y, path = points, first = Route.index, last = last},
           {x = goal.x, y = goal.y, reach = %NEAR}
end
