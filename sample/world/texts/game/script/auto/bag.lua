-- What the character has at hand. The snapshot also counts what lies in the partner's bag, from which the client can use nothing,
-- and the durability that it tells is that of the worst piece, worn or not.

Bag = {}

local Genre = {Equipment = 0, Medicine = 1, Portal = 5}
local Detail = {Life = 0, Mana = 1, Both = 2, Antidote = 4, LastSpecial = 7}

local LeaveOut = function(bag, item, key, wanted)
    bag[key] = bag[key] - item.stack
    if wanted and (wanted == "" or wanted == item.normalized_name) then
        bag["configured_" .. key] = bag["configured_" .. key] - item.stack
    end
end

local LeaveOutPartners = function(bag, item)
    local set, detail = config.logistics, item.detail
    if item.genre == %Genre.Portal then return %LeaveOut(bag, item, "town_portals") end
    if item.genre ~= %Genre.Medicine then return end
    if detail == %Detail.Antidote then return %LeaveOut(bag, item, "antidotes") end

    local isBoth = detail == %Detail.Both or detail > %Detail.LastSpecial
    if isBoth or detail == %Detail.Life then %LeaveOut(bag, item, "life_items", set.buy_hp_normalized_name) end
    if isBoth or detail == %Detail.Mana then %LeaveOut(bag, item, "mana_items", set.buy_mp_normalized_name) end
end

local Durability = function(item)
    if item.max_durability < 1 or item.durability < 0 then return 100 end  -- it does not wear out
    return floor(item.durability * 100 / item.max_durability)
end

-- Corrects the snapshot. Worn pieces are not listed, so the worst of all is worn only if each that is listed is better.
function Bag.Look()
    local bag = game.inventory
    bag.worn_durability_percent = bag.min_durability_percent
    for i = 1, bag.item_count do
        local item = bag.items[i]
        if item.genre == %Genre.Equipment then
            if %Durability(item) <= bag.min_durability_percent then bag.worn_durability_percent = 100 end
        elseif not item.usable_place then
            %LeaveOutPartners(bag, item)
        end
    end
end
