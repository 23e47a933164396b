-- The numbers by which client and script understand each other, and small helpers.

Intent = {
    StopSession = 1, Revive = 2, UseMedicine = 3, SetPkMode = 4, SetRide = 5, MoveTo = 6, Attack = 7, CastOnSelf = 8,
    PickUp = 9, CreateTeam = 10, Invite = 11, TeamFlag = 13, Talk = 14, Answer = 15, Buy = 16, BuyNamed = 17, Sell = 18,
    Repair = 19, Store = 20, Deposit = 21, Withdraw = 22, UseItem = 24, CloseWindows = 26, UseNamed = 27,
}
Reason = {Experience = 205, NoMoneyForMedicine = 207, Halt = 308, Inspect = 402, Retreat = 503, LongWalk = 504}
Result = {
    Done = 0, AlreadySo = 1, Stale = 2, RetryLater = 5, OutOfRange = 10, SkillUnavailable = 11, NoRoom = 13, WrongWindow = 14,
    Refused = 16, TimedOut = 17, Cancelled = 18,
}
Medicine = {Life = 1, Mana = 2, Antidote = 3, Portal = 4}

EnemyFlag = {Player = 1, Boss = 4}
SkillFlag = {Usable = 2, OnSelf = 4, Aura = 8, Plain = 16, Weapon = 32}
LootFlag = {
    Money = 1, Equipment = 4, Jewelry = 8, Blue = 16, Precious = 32, WantedName = 64, SkippedName = 128, Fits = 256,
    Inspectable = 512, Discarded = 1024,
}

-- The ferryman's answers name the maps so. Texts are compared without accents, in lower case.
MapNames = {"van khe", "dong co", "mo hoang"}

function Has(thing, flag)
    return mod(floor(thing.flags / flag), 2) == 1
end

function Distance(a, b)
    return sqrt((a.x - b.x) ^ 2 + (a.y - b.y) ^ 2)
end

-- The first of a list's rows that passes the test, which also gets `wanted`.
function Find(rows, count, test, wanted)
    for i = 1, count do
        if test(rows[i], wanted) then return rows[i] end
    end
end

function IsWindowOpen()
    return game.ui.dialog_open or game.ui.shop_open or game.ui.storage_open
end

-- Equal in all that they hold.
function IsSame(a, b)
    if type(a) ~= "table" or type(b) ~= "table" then return a == b end
    for key, value in a do
        if not IsSame(value, b[key]) then return nil end
    end
    for key, value in b do
        if a[key] == nil then return nil end
    end
    return 1
end

-- The snapshot's entry for a skill of the settings, if the character can use it.
function UsableSkill(id)
    return Find(game.skills, game.skill_count, function(skill, id)
        return skill.configured_id == id and Has(skill, SkillFlag.Usable)
    end, id)
end
