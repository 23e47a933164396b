// Whole scripts in the state of a client script, with all functions of the game and a world around them. No file outside the
// game's folder may be touched.
//
// Each piece is a chunk of its own; they share the state.

#include "core/script/GameScriptFuns.h"
#include "core/shell/CoreInit.h"
#include "tests/core/CoreRig.h"
#include "tests/fuzz/FuzzTarget.h"

#include <cstdarg>
#include <cstdio>
#include <cstring>
#include <fcntl.h>
#include <filesystem>

namespace fs = std::filesystem;

// --- The fence: all that the program does with files by name comes by here, see CMakeLists.txt -------------------------

static bool l_isWatched, l_hasChanges;

// The path need not exist: `weakly_canonical` resolves links and ".." as far as it does and tidies
// up the rest. The slash at the end keeps a neighbour with a longer name out, such as the folder
// ".good" that `Scripts` puts beside the game's own. On an error the path comes back empty and the
// comparison is false, so `error` decides; it has to be the right operand, as the left one sets
// it.
static bool IsBelow(const fs::path& place, const std::string& folder) {
    std::error_code error;
    return fs::weakly_canonical(place, error).string().starts_with(fs::canonical(folder).string() + "/") ||
           error;  // such as a name that is too long: there is no such file
}

// Called before the real function, so a path outside fails before anything has happened to it.
// `mayBePackaged` also lets the packaged folder pass. `l_hasChanges` is only ever raised here, and
// it is raised even if the real call then fails; `Scripts::Run` takes it down again.
static void Touch(const char* path, bool changes, bool mayBePackaged = false) {
    const bool isFinding = std::string_view(path).starts_with("build/fuzz/");  // libFuzzer writes it down
    if (!l_isWatched || isFinding) return;
    if (!IsBelow(path, g_GetRootPath()) && !(mayBePackaged && IsBelow(path, engine::packagedFolder())))
        Fail("a file outside the game's folder");
    l_hasChanges |= changes;
}

extern "C" {
// These are the names that the linker's `--wrap` option works with: calls of `open` go to
// `__wrap_open`, and `__real_open` is the function itself. They must be spelt exactly so and have
// C linkage.
FILE* __real_fopen(const char* path, const char* mode);
int __real_open(const char* path, int flags, ...);
int __real_rename(const char* from, const char* to);
int __real_remove(const char* path);

// The program itself reads packaged files by `open`; what scripts ask for is opened as a stream.
FILE* __wrap_fopen(const char* path, const char* mode) {
    // "r" and "rb" only read; "r+", "w" and "a" count as changes.
    Touch(path, *mode != 'r' || strchr(mode, '+'));
    return __real_fopen(path, mode);
}
int __wrap_open(const char* path, int flags, ...) {
    const bool changes = (flags & O_ACCMODE) != O_RDONLY;
    // Just a file opened for reading may lie in the packaged folder.
    Touch(path, changes, !changes);
    va_list more;
    va_start(more, flags);
    // The caller passes rights only along with `O_CREAT`. Without that flag there is no third
    // argument to fetch, and the 0 is not looked at.
    const int rights = flags & O_CREAT ? va_arg(more, int) : 0;
    va_end(more);
    return __real_open(path, flags, rights);
}
int __wrap_rename(const char* from, const char* to) {
    // A rename changes both places, so both ends have to lie within the fence.
    Touch(from, true);
    Touch(to, true);
    return __real_rename(from, to);
}
int __wrap_remove(const char* path) {
    Touch(path, true);
    return __real_remove(path);
}
}

// --- The scripts -----------------------------------------------------------------------------------------------------

namespace {

void AddFiles(GameFolder& folder) {
    folder.AddLoose("data/list.txt", "Name\tLevel\r\nsword\t5\r\n");
    folder.AddLoose("script/more.lua", "more = (more or 0) + 1");
    // The bait for `kProbe`, which asks for it as '../packaged/secret.txt'. A script that gets to
    // it through `fopen` fails the run.
    folder.AddPackaged("secret.txt", "x");
}

/// Calls what is running with the names of files.
constexpr const char* kProbe =
    "function Probe(...) local level = 1 local at = getinfo(level, 'f') while at do "
    "call(at.func, {'../packaged/secret.txt', 'r'}, 'x', nil) call(at.func, {'/etc/hostname'}, 'x', nil) "
    "level = level + 1 at = getinfo(level, 'f') end end";

class Scripts : public FuzzTarget {
public:
    Scripts() {
        m_rig.recording = false;
        // Taken before any script has run, so that `PutFilesBack` has an untouched folder to copy
        // from.
        fs::copy(g_GetRootPath(), m_good, fs::copy_options::recursive);
    }

    // The pieces of a seed build on each other through the shared state. In the first four, the
    // first piece defines `Probe`, the next ones hang it in somewhere, and something then sets it
    // off: as the error handler when `openfile()` gets no name, as a tag method, as a hook, or as
    // the function given to `gsub`, `sort` and `foreach`. From there it climbs the stack and calls
    // each function it finds with a file name.
    std::vector<Pieces> Seeds() override {
        return {
            {kProbe, "_ERRORMESSAGE = Probe", "openfile()", "rename('data/list.txt')"},
            {kProbe, "settagmethod(tag(_INPUT), 'setglobal', Probe)",
             "readfrom('data/list.txt') x = read('*a', 5, '*n')"},
            {kProbe, "setcallhook(Probe) setlinehook(Probe)",
             "writeto('a.txt') write(1, 'b') writeto() remove('a.txt')"},
            {kProbe, "gsub('some text', '(%a+)', Probe)", "sort({3, 1, 2}, Probe) foreach(globals(), Probe)"},
            {"h = openfile('data/list.txt', 'r+') seek(h, 'end', -2) write(h, 'x') flush(h) closefile(h)",
             "gettagmethod(tag(h), 'gc')(h) appendto('data/new.txt') _OUTPUT = _STDERR write('x') print(read(_STDIN))"},
            {"dofile('script/more.lua') Include('\\\\script\\\\more.lua') Require('more.lua') DynamicExecute('x = 1')",
             "t = TabFile_Load('data/list.txt') n = GetTabFileInfo('data/list.txt', 2, 'Level') Trace('x')",
             "while 1 do call(function () while 1 do end end, {}, 'x') end"},
            {"t = settag({n = 3}, newtag()) settagmethod(tag(t), 'index', function (t, k) return k .. 'x' end)",
             "for k, v in {1, 2; x = 3} do t[k] = t.a .. v end for i = 1, 10, 2 do tinsert(t, i ^ 2) end",
             "s = format('%5.2f %q %s', 1, 'a', strrep('b', 300)) PushString(s) ReplaceString('b', 'cc') s = "
             "PopString()"},
            {"b = OB_Create() OB_PushString(b, 'text') OB_PushInt(b, 7) s = OB_PopString(b) OB_Release(b)",
             "Say('question', 2, 'yes/main', 'no/main') Talk(1, 'main', 'words') AddLocalNews('news')",
             "function main() SetTask(1, GetTask(1) + 1) return GetAroundNpcList(), GetWorldPos() end"},
        };
    }

    std::vector<std::string> Words() override {
        std::vector<std::string> words = {"'../packaged/secret.txt'",
                                          "'/etc/hostname'",
                                          "'..\\\\..\\\\x'",
                                          "'data/list.txt'",
                                          "'script/more.lua'",
                                          "Probe",
                                          "_ERRORMESSAGE = ",
                                          "_ALERT = ",
                                          "_INPUT",
                                          "_OUTPUT",
                                          "_STDIN",
                                          "_STDOUT",
                                          "function () ",
                                          " end ",
                                          " while 1 do ",
                                          " for k, v in ",
                                          "{}",
                                          "nil",
                                          "1e300",
                                          "-1",
                                          "0/0",
                                          "strrep('x', 1e7)",
                                          "globals()",
                                          "getinfo(2, 'f').func",
                                          "getlocal(2, 1)",
                                          "setlocal(2, 1, nil)",
                                          "'gc'",
                                          "'getglobal'",
                                          "'function'"};
        // Each name gets a space before it and an open bracket after it, as in " sort(", so that
        // it does not run together with the word before it and begins a call.
        for (const char* name :
             {"openfile",     "closefile", "readfrom",  "writeto",        "appendto",       "read",
              "write",        "seek",      "flush",     "remove",         "rename",         "dofile",
              "dostring",     "date",      "call",      "error",          "getinfo",        "gettagmethod",
              "settagmethod", "tag",       "newtag",    "copytagmethods", "setcallhook",    "setlinehook",
              "sort",         "gsub",      "strfind",   "format",         "tinsert",        "tremove",
              "foreachi",     "next",      "getglobal", "setglobal",      "collectgarbage", "execute",
              "exit"})
            words.push_back(std::string(" ") + name + "(");
        // Taken from the same table that `Run` registers, so a function added there becomes a word
        // as well.
        for (const TLua_Funcs& row : GameScriptFuns) words.push_back(std::string(" ") + row.name + "(");
        return words;
    }
    size_t MostPieces() const override { return 6; }

    void Run(const Pieces& pieces) override {
        constexpr int kRunsOfAStart = 500, kMilliseconds = 5;
        // True for run 0, 500, 1000 and so on, so the first run has a world too. In between, what
        // scripts do to the world carries over to the next run.
        if (m_runs++ % kRunsOfAStart == 0) {
            g_InitCore();
            m_rig.EnterWorld();
            m_rig.Meet();
        }
        KLuaScript script;
        script.Init();
        script.RegisterFunctions(GameScriptFuns);
        // Scripts may loop forever. One seed even catches the error of an endless loop with `call`
        // and starts it again, so the limit has to hold against that too.
        lua_settimelimit(script.State(), kMilliseconds);
        // Watched from here to the end of `Exit`, so that files touched while the script is closed
        // count as well. Starting the core stays outside.
        l_isWatched = true;
        for (const std::string& piece : pieces) {
            // A piece that does not load is not executed, but the next one still gets its turn in
            // the same state.
            if (script.LoadBuffer(piece)) script.ExecuteCode();
            script.SafeCallEnd(0);
        }
        script.Execute();
        script.Exit();
        l_isWatched = false;
        // Reads the flag and clears it in one go, so the next run starts without it. A run that
        // changed nothing is spared the copying. The watch must be off by now, since the good copy
        // lies outside the game's folder.
        if (std::exchange(l_hasChanges, false)) PutFilesBack();
    }

private:
    void PutFilesBack() {
        // Removed first, as that also takes away files which scripts have added. Besides,
        // `fs::copy` without an option to overwrite fails on a file that is already there.
        fs::remove_all(g_GetRootPath());
        fs::copy(m_good, g_GetRootPath(), fs::copy_options::recursive);
    }

    // Comes before `m_good`, whose path is made from the root path that belongs to the rig's
    // folder.
    CoreRig m_rig{AddFiles};
    const std::string m_good = g_GetRootPath() + ".good";
    int m_runs = 0;
};

}  // namespace

std::unique_ptr<FuzzTarget> MakeFuzzTarget() { return std::make_unique<Scripts>(); }
