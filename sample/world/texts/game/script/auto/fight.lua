-- Choosing an enemy and a skill, and keeping at it until the enemy falls or proves unbeatable.

Fight = {onFoot = {}}  -- the skills that are refused on horseback; only the refusal tells

local TEXT = "Đang đánh quái"

function Fight.Reset()
    Fight.target = {}  -- its id, its life, and when that last fell
end

local AttackSkill = function(id)
    local skill = UsableSkill(id)
    if not skill or Has(skill, SkillFlag.OnSelf) or Has(skill, SkillFlag.Aura) or IsPaused("attack " .. id) then return nil end
    return (Has(skill, SkillFlag.Weapon) or not Has(skill, SkillFlag.Plain)) and skill
end

-- One that the client has just put off, for lack of mana or time, lets the next one go first, and then the weapon, if that
-- reaches.
local SkillAgainst = function(enemy)
    local set, first = config.combat, nil
    local ids = {
        (Has(enemy, EnemyFlag.Player) or set.defense_mode >= 1) and set.mana_skills[1] or 0,
        (Has(enemy, EnemyFlag.Boss) or set.boss_mode >= 1) and set.mana_skills[2] or 0,
        set.skill_primary,
        set.skill_secondary,
    }
    for i = 1, getn(ids) do
        local skill = %AttackSkill(ids[i])
        if skill and not IsPaused("skill " .. ids[i]) then return skill end
        first = first or skill
    end
    local weapon = Find(game.skills, game.skill_count, function(skill)
        return Has(skill, SkillFlag.Weapon) and Has(skill, SkillFlag.Usable) and not IsPaused("attack " .. skill.configured_id)
    end)
    return weapon and (not first or Distance(me, enemy) <= weapon.range) and weapon or first
end

local WayTo = function(enemy)
    return "way to " .. enemy.stable_id
end

local MayApproach = function(enemy)
    return config.combat.approach_target and not Support.LeadsBackFrom(enemy) and not IsPaused(%WayTo(enemy))
end

local IsFairGame = function(enemy)
    local set = config.combat
    if set.avoid_players and Has(enemy, EnemyFlag.Player) then return nil end
    if set.avoid_boss and Has(enemy, EnemyFlag.Boss) then return nil end
    if IsPaused("enemy " .. enemy.stable_id) then return nil end
    if Trip.home and Distance(me, enemy) > 200 then return nil end  -- on the way back only who comes near
    local centre = Route.Centre()
    if centre and Distance(centre, enemy) > set.vicinity_radius then return nil end
    local skill = %SkillAgainst(enemy)
    return skill and (Distance(me, enemy) <= skill.range or %MayApproach(enemy))
end

local MayFight = function()
    return config.combat.enabled and me.fight_mode and Route.AllowsFighting()
end

local GetReady = function(skill)
    local set = config.combat
    local needsFeet = set.dismount_before_fight or Fight.onFoot[skill.configured_id]
    return (set.change_pk_mode and me.pk_mode ~= set.pk_mode and Change({type = Intent.SetPkMode, desired_state = set.pk_mode}))
        or (needsFeet and me.riding and Change({type = Intent.SetRide, desired_state = 0}))
end

local KeepDistance = function(enemy, skill)
    if IsPending(Intent.MoveTo, Reason.Retreat) then return WAIT end
    if not config.combat.kite_while_fighting or Distance(me, enemy) > skill.range / 3 or IsPaused("retreat") then return nil end
    Pause("retreat", 3000)
    return skill.range > 200 and Walk.AwayFrom(enemy, 128)
end

function Fight.Hear(result, enemy, skill, wasRiding)
    if result == Result.RetryLater then return Pause("skill " .. skill, 600) end
    if not IsRefusal(result) or result == Result.OutOfRange then return end
    if result ~= Result.Refused and result ~= Result.SkillUnavailable then return LayAside("enemy " .. enemy) end
    if not wasRiding or Fight.onFoot[skill] then return LayAside("attack " .. skill) end
    Fight.onFoot[skill] = 1
end

local Strike = function(enemy, skill)
    if me.input_ready == 0 or IsPaused("strike") then return WAIT end
    local id, target, isRiding = skill.configured_id, enemy.stable_id, me.riding
    Pause("strike", 280)
    return Ask({type = Intent.Attack, target_token = enemy.token, skill_id = id}, function(result)
        Fight.Hear(result, %target, %id, %isRiding)
    end) or WAIT
end

local Attack = function(enemy)
    local skill = %SkillAgainst(enemy)
    local reach = %MayApproach(enemy) and min(skill.range, config.combat.approach_radius) or skill.range
    if Distance(me, enemy) > reach then return Walk.To(enemy, %WayTo(enemy), 120000) end
    return Walk.Halt() or %GetReady(skill) or %KeepDistance(enemy, skill) or %Strike(enemy, skill)
end

-- The enemy that it is at. One that takes no damage, or cannot be reached, is left alone for a while.
function Fight.Finish()
    local target = Fight.target
    local enemy = Find(game.enemies, game.enemy_count, function(enemy, id) return enemy.stable_id == id end, target.id)
    if not enemy or not config.combat.enabled or not me.fight_mode or not %IsFairGame(enemy) then return Fight.Reset() end

    if enemy.life < target.life or game.movement.moving then target.since = now end
    target.life = enemy.life
    if now - target.since < config.combat.no_damage_grace_ms then return %Attack(enemy), %TEXT end
    LayAside("enemy " .. target.id)
end

-- The snapshot lists the enemies in the order that the player has asked for.
function Fight.Begin()
    local enemy = %MayFight() and Find(game.enemies, game.enemy_count, %IsFairGame)
    if not enemy then return nil end
    Fight.target = {id = enemy.stable_id, life = enemy.life, since = now}
    return %Attack(enemy), %TEXT
end
