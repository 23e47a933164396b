-- At each tick the rules get their turn in this order. One that has something to do answers an intent, or WAIT, and may add a
-- text for the status line; one that has not answers nil.
--
-- All modules read these globals: `config`, the player's settings; `game`, the snapshot; `me`, the own character in it; and
-- `now`, its time in milliseconds. In this language `and` binds no tighter than `or`.

local rules = {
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
    Route.Walk,
}

-- With new settings the client may have dropped what was under way, without a word.
function Auto_OnConfig(settings)
    config = settings
    Actions.pending = {}
    Support.Reset()
    Talks.Reset()
    Trip.staysFull = nil
end

function Auto_OnStart()
    Actions.Reset()
    Walk.Reset()
    Fight.Reset()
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
