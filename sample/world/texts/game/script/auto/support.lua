-- Skills for oneself, the party, and following a player.

Support = {}

local IsInForce = function(skill)
    return me.active_aura_id == skill.resolved_id
        or Find(game.state_skills, game.state_skill_count, function(state, id) return state.skill_id == id end, skill.resolved_id)
end

local Cast = function(id, pause)
    local skill, name = UsableSkill(id), "skill " .. id
    if not skill or IsPaused(name) or %IsInForce(skill) or IsPending(Intent.CastOnSelf) then return nil end
    if not Has(skill, SkillFlag.OnSelf) and not Has(skill, SkillFlag.Aura) then return nil end
    if Has(skill, SkillFlag.Aura) then
        if Support.aura and Support.aura ~= id then return nil end  -- there is room for one
        Support.aura = id
    end
    if me.input_ready == 0 then return nil end
    return Walk.Halt() or Ask({type = Intent.CastOnSelf, skill_id = id}, function(result)
        if IsRefusal(result) then return LayAside(%name, %pause) end
        if result ~= Result.RetryLater then Pause(%name, %pause) end
    end)
end

function Support.Reset()
    Support.aura = nil
end

function Support.Heal()
    local set = config.recovery
    local isHurt = set.emei_buffer and me.life * 100 < me.life_max * set.emei_life_percent
    return isHurt and %Cast(set.emei_skill_id, 2000), "Trị liệu"
end

function Support.Buff()
    local set = config.support
    if not me.fight_mode or not (set.auto_buff or set.self_cast_buff or set.emei_buff) then return nil end
    local lists = {config.combat.aura_skills, config.combat.support_skills, set.buff_skills}
    for list = 1, getn(lists) do
        for slot = 1, getn(lists[list]) do
            local intent = lists[list][slot] > 0 and %Cast(lists[list][slot], set.buff_cooldown_ms)
            if intent then return intent, "Dùng chiêu hỗ trợ" end
        end
    end
end

-- The client itself answers invitations.
function Support.Party()
    local set, team = config.support, game.team
    if not set.auto_party or IsPaused("party") then return nil end
    Pause("party", 3000)
    if not team.in_team then
        if not set.create_party or IsPaused("new party") then return nil end
        return Ask({type = Intent.CreateTeam, context_epoch = team.epoch}, function(result)
            if IsRefusal(result) then LayAside("new party") end
        end)
    end
    if not set.invite_nearby or not team.captain or team.member_count > 6 then return nil end

    local guest = Find(game.players, game.player_count, function(player)
        return player.party_name_allowed and not IsPaused("guest " .. player.stable_id)
    end)
    local intent = guest and Ask({type = Intent.Invite, context_epoch = team.epoch, target_token = guest.token})
    if intent then LayAside("guest " .. guest.stable_id, 60000) end
    return intent
end

-- Whom it follows now.
function Support.Leader()
    local leader = game.support.follow_target
    return leader.found and not IsPaused("leader") and leader
end

-- Who runs there would be led back at once.
function Support.LeadsBackFrom(point)
    local leader = Support.Leader()
    return leader and Distance(leader, point) > config.movement.follow_radius
end

function Support.Follow()
    local leader, radius, before = Support.Leader(), config.movement.follow_radius, Walk.leader
    if not leader or Distance(me, leader) <= radius then return nil end
    -- He has not gone away: the way to what it was after leads too far round.
    if IsPending(Intent.MoveTo, Reason.LongWalk) and Walk.name ~= "leader" and before and Distance(me, before) > radius then
        LayAside(Walk.name)
        Walk.leader = nil
    end
    return Walk.To(leader, "leader"), "Theo sau"
end
