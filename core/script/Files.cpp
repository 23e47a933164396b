// Scripts run further scripts and read tables and settings. Nothing stays loaded between two calls.

#include "base/data/KIniFile.h"
#include "base/data/KTabFile.h"
#include "base/file/Path.h"
#include "base/script/ScriptFiles.h"
#include "core/script/ScriptCall.h"

static constexpr size_t kLongestPath = 255, kLongestValue = 1023, kLongestMatchedCell = 127;

// Gives nothing when argument 1 is no text, and otherwise whatever g_GetOutsidePath makes of the
// cut name. Callers must expect an empty result.
static std::optional<std::string> PathArg(lua_State* L) {
    const auto name = TextArg(L, 1);
    return name ? g_GetOutsidePath(name->substr(0, kLongestPath)) : std::nullopt;
}

// Scripts read a table cell by cell, and each call loads it anew. So the time for that counts only a tenth.
template <class File>
static std::optional<File> FileArg(lua_State* L) {
    const auto path = PathArg(L);
    if (!path) return {};
    std::optional<File> file(std::in_place);
    const int64_t start = lua_worktime();
    // A file that does not load leaves the optional empty, so callers have one test for a bad name
    // and a failed load.
    if (!file->Load(*path)) file.reset();
    // The division comes first: of 1005 units, 100 * 9 = 900 are handed to lua_addtime, and of
    // fewer than 10 none. A failed load is treated the same way.
    lua_addtime(L, (lua_worktime() - start) / 10 * 9);
    return file;
}

// A row or column may be given by number or by name. The number is tried first, because Lua lets a
// number pass as text as well.
static TabPlace TabPlaceArg(lua_State* L, int n) {
    return IsNumberArg(L, n) || !TextArg(L, n) ? TabPlace(IntArg(L, n)) : TabPlace(*TextArg(L, n));
}

static int LuaIncludeFile(lua_State* L) {
    // The file runs in the state of the calling script, so what it defines is there for the caller
    // afterwards.
    if (const auto path = PathArg(L)) RunScriptFile(L, *path);
    return 0;
}

// Loads nothing. It answers 1 when a library was named and -1 when there was no argument.
static int LuaPcIncludeLib(lua_State* L) { return Results(L, ArgCount(L) >= 1 ? 1 : -1); }

static int LuaPcDynamicExecute(lua_State* L) {
    const auto code = TextOrEmptyArg(L, 1);
    if (!code.empty()) lua_dostring(L, code.data());
    return 0;
}

// Argument 2 is the row and argument 3 the column. If the table does not load, the script gets no
// value at all, which differs from the text of an empty cell.
static int LuaGetTabFileInfo(lua_State* L) {
    const auto table = FileArg<KTabFile>(L);
    if (!table) return 0;
    return Results(L, table->GetString(TabPlaceArg(L, 2), TabPlaceArg(L, 3)).substr(0, kLongestValue));
}

static int LuaGetTabRowAndCol(lua_State* L) {
    const auto table = FileArg<KTabFile>(L);
    // The row of titles is not counted: a table of 11 rows and 5 columns gives 10 and 5.
    return table ? Results(L, table->GetHeight() - 1, table->GetWidth()) : Results(L, 0, 0);
}

// Tells only whether the table can be loaded; it is dropped again at once, and later calls name
// the file anew.
static int LuaTabFile_Load(lua_State* L) { return Results(L, FileArg<KTabFile>(L).has_value()); }

static int LuaGetIniFileInfo(lua_State* L) {
    const auto ini = FileArg<KIniFile>(L);
    if (!ini) return 0;
    const auto section = TextOrEmptyArg(L, 2), key = TextOrEmptyArg(L, 3);
    // Argument 4 chooses the kind of result: 0 gives a number, anything else the text.
    if (IntArg(L, 4) == 0) return Results(L, ini->GetInteger(section, key));
    return Results(L, ini->GetString(section, key).substr(0, kLongestValue));
}

// The first run of rows whose cell in a column contains a text: its length, the table's width, its first and last row.
static int LuaGetTaskAwardMatrix(lua_State* L) {
    const auto table = FileArg<KTabFile>(L);
    if (!table) return 0;
    const auto title = TextArg(L, 2);
    const int column = title ? table->FindColumn(*title) : -1, rows = table->GetHeight();
    const auto pattern = TextOrEmptyArg(L, 3);
    const auto matches = [&](int row) {
        // A cell without a value counts as empty. An empty pattern is found in every cell, so the
        // run then goes from row 2 to the last row.
        return table->GetValue(row, column).value_or("").substr(0, kLongestMatchedCell).find(pattern) != pattern.npos;
    };

    // Row 1 holds the titles, so the search starts behind it.
    int first = 2;
    while (first <= rows && !matches(first)) first++;
    if (first > rows) return Results(L, 0, table->GetWidth(), 0, 0);
    int last = first;
    while (last < rows && matches(last + 1)) last++;
    // If rows 4 to 6 match, the results are 3, the width, 4 and 6. A later run behind a gap is not
    // looked at.
    return Results(L, last - first + 1, table->GetWidth(), first, last);
}

static int LuaFileName2Id(lua_State* L) {
    const auto name = TextArg(L, 1);
    return Results(L, name ? g_FileName2Id(*name) : 0);
}

static int LuaPcString2Id(lua_State* L) {
    const auto text = TextOrEmptyArg(L, 1);
    // The same id as for a file name, but only for exactly one argument that is not empty;
    // otherwise 0.
    return Results(L, ArgCount(L) == 1 && !text.empty() ? g_FileName2Id(text) : 0);
}

static int LuaPcGetRootPath(lua_State* L) { return Results(L, g_GetRootPath()); }

ScriptFuns FileFuns() {
    static constexpr TLua_Funcs kFuns[] = {
        {"Include", LuaIncludeFile},
        {"Require", LuaIncludeFile},
        {"IncludeLib", LuaPcIncludeLib},
        {"IL", LuaPcIncludeLib},
        {"DynamicExecute", LuaPcDynamicExecute},
        {"DynamicExecuteByPlayer", LuaPcDynamicExecute},
        {"GetTabFileInfo", LuaGetTabFileInfo},
        {"TabFile_GetCell", LuaGetTabFileInfo},
        {"GetTabRowAndCol", LuaGetTabRowAndCol},
        {"TabFile_GetRowCount", LuaGetTabRowAndCol},
        {"TabFile_Load", LuaTabFile_Load},
        {"GetIniFileInfo", LuaGetIniFileInfo},
        {"IniFile_GetData", LuaGetIniFileInfo},
        {"TaskAwardMatrix", LuaGetTaskAwardMatrix},
        {"FileName2Id", LuaFileName2Id},
        {"String2Id", LuaPcString2Id},
        {"GetRootPath", LuaPcGetRootPath},
    };
    return kFuns;
}
