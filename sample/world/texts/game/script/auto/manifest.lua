-- The assistant's script for the sample world. The modules run in this order, then main.lua.

AutoManifest = {
    api_version = 2,
    schema_version = 2,
    shadow_only = 0,
    allow_engine_actions = 1,
    modules = {
        "names.lua", "actions.lua", "bag.lua", "walk.lua",
        "recovery.lua", "support.lua", "fight.lua", "loot.lua", "talks.lua", "route.lua", "errands.lua", "trip.lua",
    },
}
