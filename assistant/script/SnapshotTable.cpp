/*
 * Lays a snapshot out as nested Lua tables for the script. PushSnapshot opens the global table and
 * hands it to Root, which writes the header fields straight into it and then fills a named table
 * for each block and list. A writer holds nothing but the interpreter and writes into the table on
 * top of the stack, so a function here must leave the stack as it found it. Tables are used again
 * from tick to tick, so a key must be set even when its value is false or zero, or the old one
 * would stay.
 */
#include "assistant/script/SnapshotTable.h"

#include "assistant/ItemKinds.h"
#include "assistant/script/TableWriter.h"
#include "assistant/snapshot/KAutoSnapshot.h"
#include "core/npc/KNpc.h"
#include "core/player/OwnItems.h"

// --- The rows of the lists -------------------------------------------------------------------------------------------

static void BagItem(TableWriter t, const AutoSnapshotItem& s) {
    t.Set("token", s.token);
    t.Set("uid", s.uid);
    t.Set("genre", s.genre);
    t.Set("detail", s.detail);
    t.Set("particular", s.particular);
    t.Set("level", s.level);
    t.Set("series", s.series);
    t.Set("place", s.place);
    // Not copied like its neighbours but worked out from genre, detail and particular; the cast
    // turns the stored number into the enum that IsExperienceItem takes.
    t.Set("experience_item", IsExperienceItem(ItemGenre(s.genre), s.detail, s.particular));
    // Derived from `place` alone. The raw number is handed on as well, so the script can tell
    // apart places that give the same answer here.
    t.Set("usable_place", IsAtHand(ITEM_POSITION(s.place)));
    t.Set("x", s.x);
    t.Set("y", s.y);
    t.Set("width", s.width);
    t.Set("height", s.height);
    t.Set("stack", s.stack);
    t.Set("durability", s.durability);
    t.Set("max_durability", s.max_durability);
    t.Set("name", s.name);
    t.Set("normalized_name", s.normalized_name);
}

// Row numbers start at 1 and come from the writer, while `index` is whatever the entry holds;
// neither may be taken for the other.
static void DialogOption(TableWriter t, const AutoSnapshotDialogOption& s) {
    t.Set("index", s.index);
    t.Set("text", s.text);
    t.Set("normalized_text", s.normalized_text);
}

// CharacterScan cuts both names to 63 bytes, but folds the whole name before the cut, so
// `normalized_name` need not be the folded form of `name`.
static void Person(TableWriter t, const AutoSnapshotNpc& s) {
    t.Set("token", s.token);
    t.Set("stable_id", s.stable_id);
    t.Set("distance_sq", s.distance_sq);
    t.Set("kind", s.kind);
    t.Set("dialog_capable", s.dialog_capable);
    t.Set("x", s.x);
    t.Set("y", s.y);
    t.Set("map_id", s.map_id);
    t.Set("name", s.name);
    t.Set("normalized_name", s.normalized_name);
}

// An entry is written even if its `valid` is false. The key `valid` is then absent while the
// coordinates still stand in the row, so the script has to ask for it first.
static void Service(TableWriter t, const AutoSnapshotService& s) {
    t.Set("role", s.role);
    t.Set("role_name", s.role_name);
    t.Set("x", s.x);
    t.Set("y", s.y);
    t.Set("map_id", s.map_id);
    t.Set("valid", s.valid);
}

// Serves enemies and threats alike, as their entries have the same type. It writes no token,
// because CharacterScan::Publish copies the threats without registering one.
static void Threat(TableWriter t, const AutoSnapshotEnemy& s) {
    t.Set("stable_id", s.stable_id);
    t.Set("flags", s.flags);
    t.Set("relation", s.relation);
    t.Set("x", s.x);
    t.Set("y", s.y);
    t.Set("map_id", s.map_id);
    t.Set("life", s.life);
    t.Set("life_max", s.life_max);
    t.Set("distance_sq", s.distance_sq);
}

// The row of a threat with the token added, so a field added to Threat turns up in both lists.
static void Enemy(TableWriter t, const AutoSnapshotEnemy& s) {
    t.Set("token", s.token);
    Threat(t, s);
}

// The same keys are written whatever the kind, so nothing of a former pickup is left in a row that
// is used again.
static void Pickup(TableWriter t, const AutoSnapshotPickup& s) {
    t.Set("token", s.token);
    t.Set("stable_id", s.stable_id);
    t.Set("flags", s.flags);
    t.Set("kind", s.kind);
    t.Set("genre", s.genre);
    t.Set("detail", s.detail);
    t.Set("color", s.color);
    t.Set("money_value", s.money_value);
    t.Set("x", s.x);
    t.Set("y", s.y);
    t.Set("distance_sq", s.distance_sq);
}

// There are no coordinates here, only the squared distance. A player whom the party names do not
// allow is listed too, with `party_name_allowed` absent.
static void NearPlayer(TableWriter t, const AutoSnapshotPlayer& s) {
    t.Set("token", s.token);
    t.Set("stable_id", s.stable_id);
    t.Set("distance_sq", s.distance_sq);
    t.Set("party_name_allowed", s.party_name_allowed);
    t.Set("name", s.name);
}

static void Skill(TableWriter t, const AutoSnapshotSkill& s) {
    t.Set("configured_id", s.configured_id);
    t.Set("resolved_id", s.resolved_id);
    t.Set("level", s.level);
    t.Set("style", s.style);
    t.Set("range", s.range);
    t.Set("flags", s.flags);
}

static void StateSkill(TableWriter t, const AutoSnapshotStateSkill& s) {
    t.Set("skill_id", s.skill_id);
    t.Set("level", s.level);
    t.Set("left_time", s.left_time);
}

// The four values and the text are passed on raw for all types of event; what they mean has to be
// read by `type`.
static void Event(TableWriter t, const KAutoEvent& s) {
    t.Set("sequence", s.sequence);
    t.Set("world_epoch", s.world_epoch);
    t.Set("map_epoch", s.map_epoch);
    t.Set("timestamp_ms", s.timestamp_ms);
    // The writer takes texts, bools and what turns into a double by itself, so the type is made a
    // plain number first.
    t.Set("type", static_cast<uint32_t>(s.type));
    t.Set("stable_id", s.stable_id);
    t.Set("value1", s.value1);
    t.Set("value2", s.value2);
    t.Set("value3", s.value3);
    t.Set("value4", s.value4);
    t.Set("text", s.text);
}

// --- The blocks ------------------------------------------------------------------------------------------------------

static void Header(TableWriter t, const KAutoSnapshot& s) {
    // These go into the root table itself. Their names must not meet those of the blocks and lists
    // that Root adds, such as `world` or `enemies`, for the later one would replace the earlier.
    t.Set("api_version", s.api_version);
    // An intent may repeat this number and the session and map epochs; ParseIntent turns it down
    // if one of them differs from its snapshot.
    t.Set("snapshot_seq", s.snapshot_seq);
    t.Set("session_epoch", s.session_epoch);
    t.Set("world_epoch", s.world_epoch);
    t.Set("map_epoch", s.map_epoch);
    t.Set("config_revision", s.config_revision);
    t.Set("now_ms", s.now_ms);
    t.Set("section_mask", s.section_mask);
    t.Set("dropped_event_count", s.dropped_event_count);
    t.Set("inventory_sample_ms", s.inventory_sample_ms);
    t.Set("enemy_sample_ms", s.enemy_sample_ms);
    t.Set("pickup_sample_ms", s.pickup_sample_ms);
    t.Set("player_sample_ms", s.player_sample_ms);
    t.Set("named_target_sample_ms", s.named_target_sample_ms);
    t.Set("skill_sample_ms", s.skill_sample_ms);
    // The counts use the same bounds as the lists in Root, so they agree with the rows: 70 entries
    // under a bound of 64 would give 64 in both places. A bound must be changed in both. The
    // script has to go by the count or stop at the first nil: if 5 entries are followed by 3, row
    // 4 becomes nil but row 5 still holds its old table.
    t.Set("enemy_count", t.Count(s.enemies, s.kMaxEnemies));
    t.Set("threat_count", t.Count(s.threats, s.kMaxThreats));
    t.Set("pickup_count", t.Count(s.pickups, s.kMaxPickups));
    t.Set("player_count", t.Count(s.players, s.kMaxPlayers));
    t.Set("skill_count", t.Count(s.skills, s.kMaxSkills));
    t.Set("state_skill_count", t.Count(s.state_skills, s.kMaxStateSkills));
    t.Set("npc_count", t.Count(s.npcs, s.kMaxNpcs));
    t.Set("service_count", t.Count(s.services, s.kServices));
    t.Set("event_count", t.Count(s.events, s.kMaxEvents));
}

static void World(TableWriter t, const AutoSnapshotWorld& s) {
    // Together with `alive` of the block `self` this decides in CanWalk whether a route from the
    // script is accepted.
    t.Set("ready", s.ready);
    t.Set("scene_active", s.scene_active);
    t.Set("socket_known", s.socket_known);
    t.Set("socket_alive", s.socket_alive);
    t.Set("in_city", s.in_city);
    t.Set("map_id", s.map_id);
}

static void Self(TableWriter t, const AutoSnapshotSelf& s) {
    // May be null, so it is tested before use below.
    const KNpc* const own = OwnNpc();
    t.Set("stable_id", s.stable_id);
    t.Set("x", s.x);
    t.Set("y", s.y);
    t.Set("map_id", s.map_id);
    t.Set("life", s.life);
    t.Set("life_max", s.life_max);
    t.Set("mana", s.mana);
    t.Set("mana_max", s.mana_max);
    t.Set("poison_time", s.poison_time);
    t.Set("experience_time", s.experience_time);
    t.Set("movement_stride", s.movement_stride);
    t.Set("doing", s.doing);
    // It is 1 only while there is a character, it is the one that the snapshot speaks of, and it
    // is ready. This is asked of the live character, so a change since the snapshot was taken
    // gives 0. In Lua 0 counts as true, so the script must compare the number and not merely test
    // it.
    t.Set("input_ready", own && own->m_dwServerId == s.stable_id && own->m_bReady ? 1 : 0);  // a number, not a flag
    t.Set("level", s.level);
    t.Set("faction", s.faction);
    t.Set("camp", s.camp);
    t.Set("pk_mode", s.pk_mode);
    t.Set("current_target_stable_id", s.current_target_stable_id);
    t.Set("active_aura_id", s.active_aura_id);
    t.Set("alive", s.alive);
    t.Set("reviving", s.reviving);
    t.Set("fight_mode", s.fight_mode);
    t.Set("riding", s.riding);
    t.Set("has_horse", s.has_horse);
}

static void Feedback(TableWriter t, const AutoSnapshotFeedback& s) {
    t.Set("receive_age_ms", s.receive_age_ms);
    t.Set("round_trip_ms", s.round_trip_ms);
    t.Set("position_age_ms", s.position_age_ms);
    t.Set("server_x", s.server_x);
    t.Set("server_y", s.server_y);
    t.Set("position_revision", s.position_revision);
    t.Set("mismatch_samples", s.mismatch_samples);
    t.Set("reject_revision", s.reject_revision);
    t.Set("reject_skill", s.reject_skill);
    t.Set("reject_age_ms", s.reject_age_ms);
    t.Set("target_revision", s.target_revision);
    t.Set("target_age_ms", s.target_age_ms);
    t.Set("target_id", s.target_id);
    t.Set("target_accepted_casts", s.target_accepted_casts);
    t.Set("target_life_revision", s.target_life_revision);
    t.Set("target_life_progress_revision", s.target_life_progress_revision);
    t.Set("target_life_age_ms", s.target_life_age_ms);
}

// Takes the whole snapshot, because the items lie beside `inventory` there, while the script finds
// them inside this block.
static void Inventory(TableWriter t, const KAutoSnapshot& s) {
    t.Set("money_sync_revision", s.inventory.money_sync_revision);
    t.Set("life_items", s.inventory.life_items);
    t.Set("mana_items", s.inventory.mana_items);
    t.Set("antidotes", s.inventory.antidotes);
    t.Set("town_portals", s.inventory.town_portals);
    t.Set("free_cells", s.inventory.free_cells);
    t.Set("carry_money", s.inventory.carry_money);
    t.Set("storage_money", s.inventory.storage_money);
    t.Set("configured_life_items", s.inventory.configured_life_items);
    t.Set("configured_mana_items", s.inventory.configured_mana_items);
    t.Set("configured_storage_life_items", s.inventory.configured_storage_life_items);
    t.Set("configured_storage_mana_items", s.inventory.configured_storage_mana_items);
    t.Set("min_durability_percent", s.inventory.min_durability_percent);
    t.Set("full", s.inventory.full);
    t.Set("storage_items_known", s.inventory.storage_items_known);
    t.Set("item_count", t.Count(s.items, s.kMaxItems));
    // Row tables are used again. If the first item goes and the second moves up, the table of row
    // 1 then describes the second item, also for a script that kept that table from the tick
    // before.
    t.Rows("items", s.items, s.kMaxItems, BagItem);
}

static void Team(TableWriter t, const AutoSnapshotTeam& s) {
    t.Set("epoch", s.epoch);
    t.Set("invite_epoch", s.invite_epoch);
    t.Set("pending_invite_stable_id", s.pending_invite_stable_id);
    t.Set("member_count", s.member_count);
    t.Set("in_team", s.in_team);
    t.Set("captain", s.captain);
    // A false flag is absent, so a missing `auto_refuse` alone does not tell "off" from "not
    // known"; this key has to be read along with it.
    t.Set("auto_refuse_known", s.auto_refuse_known);
    t.Set("auto_refuse", s.auto_refuse);
    t.Set("pending_invite_known", s.pending_invite_known);
}

// Takes the whole snapshot for the same reason as Inventory: the dialog options lie beside `ui`.
static void Ui(TableWriter t, const KAutoSnapshot& s) {
    t.Set("shop_epoch", s.ui.shop_epoch);
    t.Set("storage_epoch", s.ui.storage_epoch);
    t.Set("dialog_epoch", s.ui.dialog_epoch);
    t.Set("service_npc_id", s.ui.service_npc_id);
    t.Set("shop_id", s.ui.shop_id);
    t.Set("shop_open", s.ui.shop_open);
    t.Set("storage_open", s.ui.storage_open);
    t.Set("dialog_open", s.ui.dialog_open);
    t.Set("trade_open", s.ui.trade_open);
    t.Set("shop_kind", s.ui.shop_kind);
    t.Set("dialog_kind", s.ui.dialog_kind);
    t.Set("buy_hp_unit_price", s.ui.buy_hp_unit_price);
    t.Set("buy_mp_unit_price", s.ui.buy_mp_unit_price);
    t.Set("buy_hp_price_known", s.ui.buy_hp_price_known);
    t.Set("buy_mp_price_known", s.ui.buy_mp_price_known);
    t.Set("dialog_selection_known", s.ui.dialog_selection_known);
    t.Set("dialog_option_count", t.Count(s.dialog_options, s.kMaxDialogOptions));
    // Without options the count is 0 and row 1 becomes nil, though rows from 2 on may still be
    // those of an earlier dialog.
    t.Rows("dialog_options", s.dialog_options, s.kMaxDialogOptions, DialogOption);
}

static void Movement(TableWriter t, const AutoSnapshotMovement& s) {
    t.Set("origin_x", s.origin_x);
    t.Set("origin_y", s.origin_y);
    t.Set("origin_map_id", s.origin_map_id);
    t.Set("route_count", s.route_count);
    t.Set("route_map_id", s.route_map_id);
    t.Set("has_origin", s.has_origin);
    t.Set("moving", s.moving);
    t.Set("pathfinding", s.pathfinding);
    // The destination's other fields are written either way, so the script has to look at this
    // flag before it trusts them.
    t.Set("destination_known", s.destination_known);
    t.Set("destination_x", s.destination_x);
    t.Set("destination_y", s.destination_y);
    t.Set("destination_map_id", s.destination_map_id);
    t.Set("destination_distance_sq", s.destination_distance_sq);
    t.Set("target_count_in_range", s.target_count_in_range);
    t.Set("target_scan_radius", s.target_scan_radius);
    t.Set("target_scan_age_ms", s.target_scan_age_ms);
}

// With nobody found, `found` is absent and the rest are the initial values of the record, as no
// token is registered then.
static void FollowTarget(TableWriter t, const AutoSnapshotFollowTarget& s) {
    t.Set("token", s.token);
    t.Set("stable_id", s.stable_id);
    t.Set("target_stable_id", s.target_stable_id);
    t.Set("distance_sq", s.distance_sq);
    t.Set("x", s.x);
    t.Set("y", s.y);
    t.Set("map_id", s.map_id);
    t.Set("found", s.found);
}

// A missing `found` may mean that no NPC of that name is near, or that several are: CharacterScan
// gives up on a name that two bear.
static void NpcTarget(TableWriter t, const AutoSnapshotNpcTarget& s) {
    t.Set("token", s.token);
    t.Set("stable_id", s.stable_id);
    t.Set("distance_sq", s.distance_sq);
    t.Set("x", s.x);
    t.Set("y", s.y);
    t.Set("map_id", s.map_id);
    t.Set("found", s.found);
}

static void Support(TableWriter t, const KAutoSnapshot& s) {
    // The inner table is on top only while its fill runs and is popped afterwards, so the next
    // call finds `support` on top again.
    t.Table("follow_target", [&](TableWriter block) { FollowTarget(block, s.follow_target); });
    t.Table("npc_target", [&](TableWriter block) { NpcTarget(block, s.npc_target); });
}

static void Root(TableWriter t, const KAutoSnapshot& s) {
    Header(t, s);
    // Table hands its fill nothing but a writer, so a lambda brings in the part of the snapshot.
    // Rows hands over the entry as well and can take the row functions by name.
    t.Table("world", [&](TableWriter block) { World(block, s.world); });
    t.Table("self", [&](TableWriter block) { Self(block, s.self); });
    t.Table("feedback", [&](TableWriter block) { Feedback(block, s.feedback); });
    t.Table("inventory", [&](TableWriter block) { Inventory(block, s); });
    t.Table("team", [&](TableWriter block) { Team(block, s.team); });
    t.Table("ui", [&](TableWriter block) { Ui(block, s); });
    t.Table("movement", [&](TableWriter block) { Movement(block, s.movement); });
    t.Table("support", [&](TableWriter block) { Support(block, s); });
    // A list is set even when it is empty, so the script can index it without asking whether it is
    // there.
    t.Rows("npcs", s.npcs, s.kMaxNpcs, Person);
    t.Rows("services", s.services, s.kServices, Service);
    t.Rows("enemies", s.enemies, s.kMaxEnemies, Enemy);
    t.Rows("threats", s.threats, s.kMaxThreats, Threat);
    t.Rows("pickups", s.pickups, s.kMaxPickups, Pickup);
    t.Rows("players", s.players, s.kMaxPlayers, NearPlayer);
    t.Rows("skills", s.skills, s.kMaxSkills, Skill);
    t.Rows("state_skills", s.state_skills, s.kMaxStateSkills, StateSkill);
    t.Rows("events", s.events, s.kMaxEvents, Event);
}

// Leaves exactly one more value on the stack, the table. Keys that the script itself has added are
// not cleared, unless they bear a name that is written here.
void PushSnapshot(lua_State* L, const KAutoSnapshot& snapshot) {
    constexpr const char* kGlobal = "_ZQ_AUTO_SNAPSHOT";
    // To the writer the globals are a table like any other, so the root is looked up or made just
    // as a block is. If the script has put something else in its place, a new table replaces that.
    lua_getglobals(L);
    // At the deepest there are seven values above the caller's: globals, root, `inventory`,
    // `items`, a row, a key and its value.
    TableWriter(L).Table(kGlobal, [&](TableWriter root) { Root(root, snapshot); });
    lua_pop(L, 1);
    lua_getglobal(L, kGlobal);
}
