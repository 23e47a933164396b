#pragma once

#include "assistant/snapshot/KAutoEvent.h"

#include <cstddef>
#include <cstdint>
#include <string>
#include <string_view>
#include <vector>

// All that a script sees of the game. The fields bear the names under which it sees them, and hold plain numbers where the game
// has enums. Positions are map pixels; `distance_sq` is measured from the own character, and stops at 0xFFFFFFFF. Times are
// milliseconds of the assistant's clock. A `stable_id` is the server's id. Names are the game's bytes, normalized ones are
// folded by NormalizeMatchName. A `token` names its entry in an intent, until the next snapshot is built.

struct AutoSnapshotWorld {
    bool ready = false;  ///< scene, connection and own character are there; else `self` and `feedback` are empty
    bool scene_active = false, socket_known = false, socket_alive = false;
    bool in_city = false;
    int map_id = 0;
};

struct AutoSnapshotSelf {
    uint32_t stable_id = 0;
    int x = 0, y = 0, map_id = 0;
    int life = 0, life_max = 0, mana = 0, mana_max = 0;
    int poison_time = 0;
    int experience_time = 0;  ///< seconds that the experience boost still lasts
    int movement_stride = 0;  ///< half of what one cycle of the run animation covers
    int doing = 0;            ///< NpcActionState
    int level = 0, faction = 0, camp = 0, pk_mode = 0;
    uint32_t current_target_stable_id = 0;
    int active_aura_id = 0;
    bool alive = false, reviving = false, fight_mode = false, riding = false, has_horse = false;
};

/// What the server has confirmed: see ZqAutoServerFeedback::Sample.
struct AutoSnapshotFeedback {
    int receive_age_ms = 0, round_trip_ms = 0;
    int position_age_ms = 0, server_x = 0, server_y = 0;
    uint32_t position_revision = 0, mismatch_samples = 0;
    uint32_t reject_revision = 0;
    int reject_skill = 0, reject_age_ms = 0;
    uint32_t target_revision = 0;
    int target_age_ms = 0;
    uint32_t target_id = 0, target_accepted_casts = 0, target_life_revision = 0, target_life_progress_revision = 0;
    int target_life_age_ms = 0;
};

struct AutoSnapshotInventory {
    uint32_t money_sync_revision = 0;
    int life_items = 0, mana_items = 0, antidotes = 0, town_portals = 0;  ///< pieces
    int free_cells = 0;
    int carry_money = 0, storage_money = 0;
    int configured_life_items = 0, configured_mana_items = 0;  ///< of the medicine that the settings want bought
    int configured_storage_life_items = 0, configured_storage_mana_items = 0;  ///< counted while the box is open
    int min_durability_percent = 0;
    bool full = false;
    bool storage_items_known = false;  ///< the box has been open long enough for its items to have come

    bool operator==(const AutoSnapshotInventory&) const = default;
};

struct AutoSnapshotTeam {
    uint32_t epoch = 0, invite_epoch = 0;
    uint32_t pending_invite_stable_id = 0;
    int member_count = 0;
    bool in_team = false, captain = false;
    bool auto_refuse_known = false, auto_refuse = false, pending_invite_known = false;
};

struct AutoSnapshotUi {
    enum ShopKind : uint8_t { kNoShop, kNpcShop, kDynamicShop };
    enum DialogKind : uint8_t { kNoDialog, kNpcDialog, kMessageDialog };

    uint32_t shop_epoch = 0, storage_epoch = 0, dialog_epoch = 0;
    uint32_t service_npc_id = 0;  ///< whose shop or dialog is open
    int shop_id = 0;
    int dialog_option_count = 0;  ///< what may be chosen: up to 64, though `dialog_options` ends at 32
    bool shop_open = false, storage_open = false, dialog_open = false, trade_open = false;
    ShopKind shop_kind = kNoShop;
    DialogKind dialog_kind = kNoDialog;
    bool dialog_selection_known = false;  ///< the server waits for the choice

    // Filled by KAutoIntentExecutor::PopulateMedicinePrices.
    int buy_hp_unit_price = 0, buy_mp_unit_price = 0;
    bool buy_hp_price_known = false, buy_mp_price_known = false;
};

struct AutoSnapshotMovement {
    int origin_x = 0, origin_y = 0, origin_map_id = 0;
    int route_count = 0, route_map_id = 0;
    bool has_origin = false, moving = false;
    bool pathfinding = false;  ///< the path search knows this map
    bool destination_known = false;
    int destination_x = 0, destination_y = 0, destination_map_id = 0;
    uint32_t destination_distance_sq = 0;
    int target_count_in_range = 0, target_scan_radius = 0;
    uint32_t target_scan_age_ms = 0;
};

struct AutoSnapshotFollowTarget {
    uint32_t token = 0, stable_id = 0;
    uint32_t target_stable_id = 0;  ///< whom that player attacks
    uint32_t distance_sq = 0;
    int x = 0, y = 0, map_id = 0;
    bool found = false;
};

struct AutoSnapshotNpcTarget {
    uint32_t token = 0, stable_id = 0, distance_sq = 0;
    int x = 0, y = 0, map_id = 0;
    bool found = false;
};

struct AutoSnapshotEnemy {
    enum Flag : uint32_t { kPlayer = 0x1, kNonPlayer = 0x2, kBoss = 0x4, kSelected = 0x8 };

    uint32_t token = 0, stable_id = 0, flags = 0;
    int relation = 0;  ///< NpcRelation bits
    int x = 0, y = 0, map_id = 0;
    int life = 0, life_max = 0;
    uint32_t distance_sq = 0;
};

struct AutoSnapshotPickup {
    enum Flag : uint32_t {
        kMoney = 0x1,
        kItem = 0x2,
        kEquipment = 0x4,
        kJewelry = 0x8,
        kOddColor = 0x10,    ///< colour 1 or 3
        kOtherColor = 0x20,  ///< colour 2, or 4 and above
        kWantedName = 0x40,
        kSkippedName = 0x80,
        kFits = 0x100,
        kInspectable = 0x200,  ///< the server has marked it: it has attributes that the loot rules can test
        kDiscarded = 0x400,    ///< besides, it was thrown away lately
    };

    uint32_t token = 0, stable_id = 0, flags = 0;
    int kind = 0;  ///< 3 item, 4 money
    int genre = 0, detail = 0, color = 0, money_value = 0;
    int x = 0, y = 0;
    uint32_t distance_sq = 0;
};

struct AutoSnapshotPlayer {
    uint32_t token = 0, stable_id = 0, distance_sq = 0;
    bool party_name_allowed = false;
    std::string name;  ///< at most 31 bytes
};

struct AutoSnapshotSkill {
    enum Flag : uint32_t {
        kLearned = 0x1,
        kUsable = 0x2,
        kSelf = 0x4,
        kAura = 0x8,
        kPlain = 0x10,   ///< its `Attrib` is 1 or less
        kWeapon = 0x20,  ///< the configured id stands for the skill of whatever weapon is held
    };

    int configured_id = 0, resolved_id = 0;
    int level = 0, style = 0, range = 0;
    uint32_t flags = 0;
};

struct AutoSnapshotStateSkill {
    int skill_id = 0, level = 0;
    int left_time = 0;  ///< logic frames; -1: for ever
};

struct AutoSnapshotItem {
    uint32_t token = 0, uid = 0;
    int genre = 0, detail = 0, particular = 0, level = 0, series = 0;
    int place = 0;                            ///< ITEM_POSITION
    int x = 0, y = 0, width = 0, height = 0;  ///< cells
    int stack = 0;
    int durability = 0, max_durability = 0;
    std::string name, normalized_name;  ///< at most 255 and 127 bytes
};

struct AutoSnapshotNpc {
    uint32_t token = 0, stable_id = 0, distance_sq = 0;
    int kind = 0;  ///< NPCKIND
    bool dialog_capable = false;
    int x = 0, y = 0, map_id = 0;
    std::string name, normalized_name;  ///< at most 63 bytes each
};

/// Where the town offers a service.
struct AutoSnapshotService {
    int role = 0;
    int x = 0, y = 0, map_id = 0;
    bool valid = false;
    std::string_view role_name;  ///< a constant
};

struct AutoSnapshotDialogOption {
    int index = 0;
    std::string text, normalized_text;  ///< at most 127 bytes each
};

/// Each build replaces all of it. One that is kept and built again reuses the memory of its lists.
struct KAutoSnapshot {
    static constexpr uint32_t kApiVersion = 2;
    static constexpr size_t kMaxEnemies = 16, kMaxThreats = 8, kMaxPickups = 12, kMaxPlayers = 8, kMaxSkills = 16,
                            kMaxStateSkills = 32, kMaxItems = 160, kMaxNpcs = 24, kServices = 15,
                            kMaxDialogOptions = 32, kMaxEvents = 32;

    enum Section : uint32_t {
        kAlways = 0x3C1,
        kInventory = 0x2,
        kEnemies = 0x4,
        kPickups = 0x8,
        kPlayers = 0x10,
        kSkills = 0x20,
        kNpcs = 0x400,
    };

    uint32_t api_version = 0;
    uint32_t snapshot_seq = 0, session_epoch = 0, world_epoch = 0, map_epoch = 0, config_revision = 0;
    uint32_t now_ms = 0;
    uint32_t section_mask = 0;
    uint32_t dropped_event_count = 0;
    /// When each was last looked at; 0: never.
    uint32_t inventory_sample_ms = 0, enemy_sample_ms = 0, pickup_sample_ms = 0, player_sample_ms = 0,
             named_target_sample_ms = 0, skill_sample_ms = 0;

    AutoSnapshotWorld world;
    AutoSnapshotSelf self;
    AutoSnapshotFeedback feedback;
    AutoSnapshotInventory inventory;
    AutoSnapshotTeam team;
    AutoSnapshotUi ui;
    AutoSnapshotMovement movement;
    AutoSnapshotFollowTarget follow_target;
    AutoSnapshotNpcTarget npc_target;

    // The script's counts are the sizes of these.
    std::vector<AutoSnapshotEnemy> enemies;  ///< the one to attack first comes first
    std::vector<AutoSnapshotEnemy> threats;  ///< the nearest, also those that are not to be attacked; without tokens
    std::vector<AutoSnapshotPickup> pickups;
    std::vector<AutoSnapshotPlayer> players;
    std::vector<AutoSnapshotSkill> skills;
    std::vector<AutoSnapshotStateSkill> state_skills;
    std::vector<AutoSnapshotItem> items;
    std::vector<AutoSnapshotNpc> npcs;
    std::vector<AutoSnapshotService> services;
    std::vector<AutoSnapshotDialogOption> dialog_options;
    std::vector<KAutoEvent> events;  ///< oldest first; each is handed out once
};

/// A script's wish to see the enemies that lie towards a point, until it is within `reach` of it. All 0: none.
struct KAutoRouteSamplingHint {
    uint32_t stable_id = 0, map_epoch = 0;
    int map_id = 0;
    int x = 0, y = 0, reach = 0;

    bool operator==(const KAutoRouteSamplingHint&) const = default;
};
