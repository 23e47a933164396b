// Numbered queues of bytes that all scripts share. They hold no marks of type: what is pushed must be popped in the same
// kinds and order. Numbers are little-endian; a text is its length with the closing zero in 32 bits, its bytes, and that zero.

#include "core/FreshAtStart.h"
#include "core/Wrapping.h"
#include "core/script/ScriptCall.h"

#include <cstring>
#include <map>
#include <string>

namespace {

class ObjectBuffer {
public:
    std::string_view Unread() const { return std::string_view(m_bytes).substr(m_read); }

    size_t Size() const { return m_bytes.size(); }
    void Push(std::string_view bytes) { m_bytes += bytes; }

    std::optional<std::string> Pop(size_t count) {
        if (Unread().size() < count) return {};
        std::string bytes(Unread().substr(0, count));
        m_read += count;
        if (Unread().empty()) *this = {};
        return bytes;
    }

    template <class Number>
    std::optional<Number> Pop() {
        const auto bytes = Pop(sizeof(Number));
        if (!bytes) return {};
        Number number;
        std::memcpy(&number, bytes->data(), sizeof number);
        return number;
    }

private:
    std::string m_bytes;
    size_t m_read = 0;
};

}  // namespace

static std::map<int, ObjectBuffer> l_buffers;
static int l_lastId;
static const FreshAtStart l_fresh(l_buffers, l_lastId);

static ObjectBuffer* BufferArg(lua_State* L, int n = 1) {
    const auto found = l_buffers.find(IntArg(L, n));
    return found == l_buffers.end() ? nullptr : &found->second;
}

static bool Push(ObjectBuffer& to, std::string_view bytes) {
    size_t stored = bytes.size();
    for (const auto& [id, buffer] : l_buffers) stored += buffer.Size();
    if (stored > kLongestScriptStore) return false;
    to.Push(bytes);
    return true;
}

static int LuaPcOB_Create(lua_State* L) {
    l_lastId = WrapAdd(l_lastId, 1);
    l_buffers[l_lastId] = {};
    return Results(L, l_lastId);
}

static int LuaPcOB_Release(lua_State* L) { return Results(L, l_buffers.erase(IntArg(L, 1))); }

static int LuaPcOB_Copy(lua_State* L) {
    ObjectBuffer *const to = BufferArg(L, 1), *const from = BufferArg(L, 2);
    if (!to || !from) return Results(L, 0);
    if (to == from) return Results(L, 1);
    *to = {};
    return Results(L, Push(*to, from->Unread()));
}

static int LuaPcOB_Append(lua_State* L) {
    ObjectBuffer *const to = BufferArg(L, 1), *const from = BufferArg(L, 2);
    return Results(L, to && from && !from->Unread().empty() && Push(*to, from->Unread()));
}

static int LuaPcOB_Clear(lua_State* L) {
    if (ObjectBuffer* const buffer = BufferArg(L)) *buffer = {};
    return 0;
}

static int LuaPcOB_IsEmpty(lua_State* L) {
    const ObjectBuffer* const buffer = BufferArg(L);
    return Results(L, !buffer || buffer->Unread().empty());
}

static int Push(lua_State* L, std::string_view bytes) {
    ObjectBuffer* const buffer = BufferArg(L);
    return Results(L, buffer && Push(*buffer, bytes));
}

static int LuaPcOB_PushByte(lua_State* L) { return Push(L, BytesOf(static_cast<uint8_t>(IntArg(L, 2)))); }
static int LuaPcOB_PushInt(lua_State* L) { return Push(L, BytesOf<int32_t>(IntArg(L, 2))); }
static int LuaPcOB_PushDouble(lua_State* L) { return Push(L, BytesOf(NumberArg(L, 2))); }

static int LuaPcOB_PushString(lua_State* L) {
    const auto text = TextOrEmptyArg(L, 2);
    return Push(L, BytesOf(static_cast<uint32_t>(text.size() + 1)).append(text) + '\0');
}

template <class Number>
static int PopNumber(lua_State* L) {
    ObjectBuffer* const buffer = BufferArg(L);
    return Results(L, buffer ? buffer->Pop<Number>() : std::nullopt);
}

// A length that the rest cannot serve stays consumed.
static int LuaPcOB_PopString(lua_State* L) {
    ObjectBuffer* const buffer = BufferArg(L);
    const uint32_t length = buffer ? buffer->Pop<uint32_t>().value_or(0) : 0;
    return Results(L, length > 0 ? buffer->Pop(length) : std::nullopt);
}

ScriptFuns ObjectBufferFuns() {
    static constexpr TLua_Funcs kFuns[] = {
        {"OB_Create", LuaPcOB_Create},
        {"OB_Release", LuaPcOB_Release},
        {"OB_Copy", LuaPcOB_Copy},
        {"OB_Append", LuaPcOB_Append},
        {"OB_Clear", LuaPcOB_Clear},
        {"OB_IsEmpty", LuaPcOB_IsEmpty},
        {"OB_PushByte", LuaPcOB_PushByte},
        {"OB_PopByte", PopNumber<uint8_t>},
        {"OB_PushInt", LuaPcOB_PushInt},
        {"OB_PopInt", PopNumber<int32_t>},
        {"OB_PushDouble", LuaPcOB_PushDouble},
        {"OB_PopDouble", PopNumber<double>},
        {"OB_PushString", LuaPcOB_PushString},
        {"OB_PopString", LuaPcOB_PopString},
    };
    return kFuns;
}
