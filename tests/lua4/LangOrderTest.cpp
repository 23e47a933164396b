/*
 * Checks the order in which a Lua table is walked, by making the same changes to a ModelTable and
 * comparing both walks as text. The model keeps a row of slots: colliding keys are chained through
 * next, free slots are handed out from the end, and the row is rebuilt when none is left. One test
 * makes random changes, the other fills a large constructor.
 */
#include "tests/lua4/LibScript.h"

#include <cmath>
#include <random>
#include <variant>
#include <vector>

namespace {

using Key = std::variant<double, std::string>;

/// The rules by which tables have always placed their keys, written down as plainly as they are told.
class ModelTable {
public:
    explicit ModelTable(int size = 4) : m_slots(size), m_free(size - 1) {}

    // A known key keeps its slot even when its value is 0, so a value removed and set again
    // returns to its place unless a rebuild came between.
    void set(const Key& key, int value) {
        for (Slot& slot : m_slots) {
            if (slot.isUsed && slot.key == key) {
                slot.value = value;
                return;
            }
        }
        m_slots[insert(key)].value = value;
    }

    std::string walk() const {
        std::string text;
        for (const Slot& slot : m_slots) {
            if (slot.value == 0) continue;
            text += std::holds_alternative<double>(slot.key) ? std::to_string(std::lround(std::get<double>(slot.key)))
                                                             : std::get<std::string>(slot.key);
            text += '=' + std::to_string(slot.value) + ' ';
        }
        return text;
    }

private:
    struct Slot {
        bool isUsed = false;
        Key key;
        int value = 0;  // 0: nil
        int next = -1;
    };

    int home(const Key& key) const {
        uint32_t hash;
        if (const double* number = std::get_if<double>(&key)) {
            // Negative numbers wrap around on the way to 32 bits: -1 becomes 4294967295 and goes
            // to slot 3 of 4.
            hash = static_cast<uint32_t>(static_cast<int64_t>(*number));
        } else {
            const std::string& text = std::get<std::string>(key);
            hash = static_cast<uint32_t>(text.size());
            // Up to 63 letters the step is 1 and every letter counts. The long test names have 66
            // or 67, so the step is 3 and just the first 22 letters are read: their closing number
            // does not matter and names of equal length collide.
            const size_t step = text.size() / 32 | 1;
            size_t i = 0;
            for (size_t left = text.size(); left >= step; left -= step) {
                hash ^= hash * 32 + hash / 4 + static_cast<unsigned char>(text[i++]);
            }
        }
        return static_cast<int>(hash % m_slots.size());
    }

    size_t insert(const Key& key) {
        size_t place = home(key);
        if (m_slots[place].isUsed) {
            const int guestHome = home(m_slots[place].key);
            // Keys away from their home lie above m_free, as they were put there from the free
            // end. Such a guest gives way to a key that belongs here, and its predecessor is
            // pointed at the new slot.
            if (static_cast<int>(place) > m_free && guestHome != static_cast<int>(place)) {
                int before = guestHome;
                while (m_slots[before].next != static_cast<int>(place)) before = m_slots[before].next;
                m_slots[before].next = m_free;
                m_slots[m_free] = m_slots[place];
                m_slots[place].next = -1;
            } else {
                // Both keys share this home: the new one goes to the free slot, directly behind
                // the first. The old successor is saved before it is overwritten.
                m_slots[m_free].next = m_slots[place].next;
                m_slots[place].next = m_free;
                place = m_free;
            }
        }
        m_slots[place].isUsed = true;
        m_slots[place].key = key;
        while (m_free >= 0 && m_slots[m_free].isUsed) --m_free;
        // Filling the last slot rebuilds the row at once, so the key is placed a second time and
        // the first place no longer holds.
        return m_free >= 0 ? place : rebuild(key);
    }

    size_t rebuild(const Key& key) {
        const std::vector<Slot> old = m_slots;
        size_t values = 0;
        for (const Slot& slot : old) values += slot.value != 0;
        size_t size = old.size();
        // With three values in four slots, 3 * 4 >= 4 * 3 doubles the size to 8; the new key has
        // no value yet and is not counted. Between a quarter and three quarters the size stays and
        // just the keys without a value go.
        if (values * 4 >= size * 3) {
            size *= 2;
        } else if (values * 4 <= size && size > 4) {
            size /= 2;
        }
        m_slots.assign(size, {});
        m_free = static_cast<int>(size) - 1;
        for (const Slot& slot : old) {
            if (slot.value != 0) m_slots[insert(slot.key)].value = slot.value;
        }
        for (size_t i = 0; i < size; ++i) {
            if (m_slots[i].isUsed && m_slots[i].key == key) return i;
        }
        return insert(key);
    }

    std::vector<Slot> m_slots;
    int m_free;
};

/// Whole numbers from 0 or 1 on, in order at first; any numbers; names; all mixed.
Key randomKey(std::mt19937& random, int kind, int step, int range) {
    const int number = static_cast<int>(random() % range);
    if (kind == 0) return static_cast<double>(random() % 4 ? step : number);
    if (kind == 1) return static_cast<double>(number * 7 - range);
    if (kind == 2 || random() % 3 == 0) {
        return (random() % 8 ? "key" : "a longer name, of which not every letter counts for the place of ") +
               std::to_string(number);
    }
    return static_cast<double>(number);
}

}  // namespace

TEST(LangOrder, OfTables) {
    std::mt19937 random(4);
    LibScript script;
    script.run("function walk() local s = '' for k, v in t do s = s .. k .. '=' .. v .. ' ' end return s end");
    for (int round = 0; round < 400; ++round) {
        ModelTable model;
        const int steps = 1 + static_cast<int>(random() % 150), range = 1 + static_cast<int>(random() % 60);
        const int removals = static_cast<int>(random() % 3);
        script.run("t = {}");
        for (int step = 1; step <= steps; ++step) {
            const Key key = randomKey(random, round % 4, step, range);
            // removals is 0, 1 or 2, so none, about a quarter or about half of the steps set nil.
            const int value = random() % 4 < static_cast<unsigned>(removals) ? 0 : step;
            model.set(key, value);
            lua_getglobal(script.L, "t");
            if (const double* number = std::get_if<double>(&key)) {
                lua_pushnumber(script.L, *number);
            } else {
                lua_pushstring(script.L, std::get<std::string>(key).c_str());
            }
            value ? lua_pushnumber(script.L, value) : lua_pushnil(script.L);
            lua_rawset(script.L, -3);
            lua_pop(script.L, 1);
            if (random() % 50 == 0) lua_setgcthreshold(script.L, 0);
        }
        ASSERT_EQ(script.run("return walk()"), model.walk()) << "round " << round;
    }
}

// The 120 entries get 128 slots from the start, so no rebuild takes part and the order of setting
// alone decides where colliding keys go.
TEST(LangOrder, OfConstructors) {
    // 70 items are stored as 62 and 8, 50 fields as 31 and 19, each group from its end.
    ModelTable model(128);
    std::string items, fields;
    for (const auto& [from, to] : {std::pair(1, 62), std::pair(63, 70)}) {
        for (int i = to; i >= from; --i) model.set(static_cast<double>(i), i);
    }
    for (const auto& [from, to] : {std::pair(1, 31), std::pair(32, 50)}) {
        for (int i = to; i >= from; --i) model.set("name" + std::to_string(i), i);
    }
    for (int i = 1; i <= 70; ++i) items += std::to_string(i) + ",";
    for (int i = 1; i <= 50; ++i) fields += "name" + std::to_string(i) + "=" + std::to_string(i) + ",";
    EXPECT_EQ(LibScript().run("local s = '' for k, v in {" + items + ";" + fields +
                              "} do s = s .. k .. '=' .. v .. ' ' end return s"),
              model.walk());
}
