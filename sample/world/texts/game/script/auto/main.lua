-- At each tick the rules get their turn in this order. One that has something to do answers an intent, or WAIT, and may add a
-- text for the status line; one that has not answers nil.
--
-- All modules read these globals: `config`, the player's settings; `game`, the snapshot; `me`, the own character in it; and
-- `now`, its time in milliseconds. In this language `and` binds no tighter than `or`.

-- Whoever stands about says why.
local Idle = function()
    if game.world.in_city then
        return WAIT, config.logistics.logistic_train and "Trong thành không có quái" or "Chưa bật tự về thành lo hậu cần"
    end
    if not config.combat.enabled then return WAIT, "Chưa bật tự đánh" end
    local goal = Route.Goal()
    if goal and goal.map_id ~= me.map_id then return WAIT, "Lộ trình ở bản đồ khác" end
    if not Route.AllowsFighting() then return WAIT, "Chưa bật đánh quái trên lộ trình" end
    return WAIT, "Không thấy quái đánh được"
end

local rules = {
    Actions.Appease,
    Recovery.Revive,
    Recovery.Drink,
    Trip.Travel,
    Support.Heal,
    Recovery.BoostExperience,
    Support.Buff,
    Support.Party,
    Support.Follow,
    Fight.Finish,
    Loot.PickUp,
    Fight.Begin,
    Talks.Hold,
    Trip.WalkBack,
    Route.Walk,
    Idle,
}

-- The client may have dropped what was under way, without a word.
function Auto_OnConfig(settings)
    local old = config
    config = settings
    if not old then return end
    Actions.pending = {}
    Support.Reset()
    if not IsSame(old.npc, settings.npc) then Talks.Reset() end
    if IsSame(old, settings) then return end
    Actions.TakeUpAgain()
    Trip.Reset()
    Trip.End()
end

-- After the player has steered it goes on with the same session, in which nothing is forgotten.
function Auto_OnStop(reason)
    isInterrupted = reason == "manual-move"
end

function Auto_OnStart()
    Fight.Reset()
    Route.kept = isInterrupted and Trip.home
    if isInterrupted then return end
    Trip.End()
    Actions.Reset()
    Trip.Reset()
    Talks.Reset()
end

function Auto_OnTick(snapshot)
    game, me, now = snapshot, snapshot.self, snapshot.now_ms
    Actions.CatchUp()
    Bag.Look()
    if game.ui.trade_open then return nil, "Đang giao dịch" end

    local intent, text
    for i = 1, getn(%rules) do
        intent, text = %rules[i]()
        if intent then break end
    end
    return intent, intent and text, nil, Route.PreviewAndHint()
end
