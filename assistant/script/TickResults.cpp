/*
 * Reads what a script's tick has answered and lets through only what is well formed. Fields reads
 * the keys of one table and keeps a single verdict: after the first bad field it reads nothing
 * more, so callers can read straight on and ask ok() at the end. The answers are also held against
 * the snapshot.
 */
#include "assistant/script/TickResults.h"

#include "lua4/lua.h"

#include <cmath>
#include <limits>

namespace {

/// Reads the fields of a table, and remembers whether any was bad.
class Fields {
public:
    // The index must count from the bottom: Push puts a key on top before the lookup, which would
    // shift a negative index.
    Fields(lua_State* state, int index) : L(state), m_table(index), m_ok(lua_istable(state, index)) {}

    bool ok() const { return m_ok; }

    // NAN stands for an absent field and fails the comparisons in Whole. A bad field gives 0,
    // perhaps below `least`, so ok() must be asked before the number is used.
    int Required(const char* key, int least, int most) { return static_cast<int>(Whole(key, least, most, NAN)); }
    MapPoint Point() {
        return {Required("x", 1, kLargestScriptCoordinate), Required("y", 1, kLargestScriptCoordinate)};
    }

    template <class Number>
    void Optional(const char* key, Number& value) {
        using Limits = std::numeric_limits<Number>;
        // An absent field becomes 0, whatever `value` held before. The type sets the range: for a
        // uint32_t, -1 is bad and does not wrap round.
        value = static_cast<Number>(Whole(key, Limits::min(), Limits::max(), 0));
    }

    /// It may be left out, but not differ.
    uint32_t Echo(const char* key, uint32_t expected) {
        // With 41 expected, 41 and nil pass and 42 is bad.
        return static_cast<uint32_t>(Whole(key, expected, expected, expected));
    }

    std::string Text(const char* key, size_t longest) {
        if (!Push(key)) return {};
        // A number is refused, though lua_tostring would turn it into a text.
        const bool isText = lua_type(L, -1) == LUA_TSTRING && lua_strlen(L, -1) <= longest;
        const std::string text = isText ? std::string(lua_tostring(L, -1), lua_strlen(L, -1)) : "";
        // Plain assignment will do, as Push succeeds only while m_ok is true. Nil passes as an
        // empty text.
        m_ok = (isText || lua_isnil(L, -1)) && text.find('\0') == text.npos;
        lua_pop(L, 1);
        return text;
    }

    /// False: something was bad before, and nothing is pushed.
    bool Push(const char* key) {
        if (!m_ok) return false;
        lua_pushstring(L, key);
        lua_rawget(L, m_table);
        return true;
    }

private:
    double Whole(const char* key, double least, double most, double ifAbsent) {
        if (!Push(key)) return 0;
        // lua_isnumber also takes a text such as "12", which then counts as 12.
        const double number = lua_isnil(L, -1) ? ifAbsent : lua_isnumber(L, -1) ? lua_tonumber(L, -1) : NAN;
        lua_pop(L, 1);
        // NAN fails the comparisons, and 2.5 fails against its truncated self.
        m_ok = number >= least && number <= most && number == std::trunc(number);
        return m_ok ? number : 0;
    }

    lua_State* L;
    int m_table;
    bool m_ok;
};

/// Rows `first` to `last` of the preview's `path`.
std::vector<MapPoint> ReadPath(lua_State* L, Fields& preview) {
    // Both ends count: 3 to 5 gives three points.
    const int first = preview.Required("first", 1, KAutoRoutePreview::kMostPoints);
    const int last = preview.Required("last", first, KAutoRoutePreview::kMostPoints);
    if (!preview.Push("path")) return {};

    std::vector<MapPoint> points;
    bool good = lua_istable(L, -1);
    for (int row = first; good && row <= last; row++) {
        lua_rawgeti(L, -1, row);
        // A missing row is nil, hence no table, hence bad; the loop then ends and all points are
        // dropped.
        Fields point(L, lua_gettop(L));
        points.push_back(point.Point());
        good = point.ok();
        lua_pop(L, 1);
    }
    lua_pop(L, 1);
    return good ? points : std::vector<MapPoint>();
}

bool CanWalk(const KAutoSnapshot& snapshot) { return snapshot.world.ready && snapshot.self.alive; }

}  // namespace

std::optional<KAutoIntent> ParseIntent(lua_State* L, int index, const KAutoSnapshot& snapshot) {
    constexpr size_t kLongestName = 255;
    KAutoIntent intent;
    if (lua_isnil(L, index)) return intent;

    Fields fields(L, index);
    intent.type = AutoIntentType(fields.Required("type", 0, static_cast<int>(AutoIntentType::Last)));
    intent.snapshot_seq = fields.Echo("snapshot_seq", snapshot.snapshot_seq);
    intent.session_epoch = fields.Echo("session_epoch", snapshot.session_epoch);
    intent.map_epoch = fields.Echo("map_epoch", snapshot.map_epoch);
    fields.Optional("context_epoch", intent.context_epoch);
    fields.Optional("reason_code", intent.reason_code);
    fields.Optional("target_token", intent.target_token);
    fields.Optional("skill_id", intent.skill_id);
    fields.Optional("item_kind", intent.item_kind);
    fields.Optional("goods_id", intent.goods_id);
    fields.Optional("map_id", intent.map_id);
    fields.Optional("x", intent.x);
    fields.Optional("y", intent.y);
    fields.Optional("amount", intent.amount);
    fields.Optional("option_index", intent.option_index);
    fields.Optional("desired_state", intent.desired_state);
    intent.item_name = fields.Text("item_name", kLongestName);
    return fields.ok() ? std::optional(std::move(intent)) : std::nullopt;
}

std::string_view ReadProgressText(lua_State* L, int index) {
    constexpr size_t kLongest = 384;
    // The view points into Lua's memory, so the text must stay on the stack while it is used. It
    // ends at the first zero byte.
    return lua_type(L, index) == LUA_TSTRING && lua_strlen(L, index) <= kLongest ? lua_tostring(L, index) : "";
}

std::optional<KAutoRoutePreview> ReadRoutePreview(lua_State* L, int index, const KAutoSnapshot& snapshot) {
    Fields fields(L, index);
    const MapPoint target = fields.Point();
    if (!fields.ok() || !CanWalk(snapshot)) return {};
    // The path is read last, after ok() was asked, so a bad path costs the points but not the
    // target.
    return KAutoRoutePreview{snapshot.self.map_id, {snapshot.self.x, snapshot.self.y}, target, ReadPath(L, fields)};
}

KAutoRouteSamplingHint ReadRouteSamplingHint(lua_State* L, int index, const KAutoSnapshot& snapshot) {
    constexpr int kLongestReach = 1024;
    const AutoSnapshotSelf& self = snapshot.self;
    Fields fields(L, index);
    const MapPoint point = fields.Point();
    const int reach = fields.Required("reach", 1, kLongestReach);
    // An empty hint answers a bad field as well as a character that is dead or has no id or map.
    if (!fields.ok() || !CanWalk(snapshot) || !self.stable_id || self.map_id < 1) return {};
    return {self.stable_id, snapshot.map_epoch, self.map_id, point.x, point.y, reach};
}
