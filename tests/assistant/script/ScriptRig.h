/*
 * Sets up a script runtime in a test world without a snapshot builder, so a test decides what the
 * script sees. Begin packs a script and takes it through load, configure and start; Tick then
 * moves the snapshot's time on and runs it. TickWith and Evaluate wrap a body or expressions in
 * Auto_OnTick on top of these.
 */
#pragma once

#include "assistant/core/AutoSettings.h"
#include "assistant/script/KAutoLuaRuntime.h"
#include "tests/assistant/ScriptPack.h"
#include "tests/core/CoreRig.h"

#include <gtest/gtest.h>

/// A runtime whose snapshot the test writes by hand.
struct ScriptRig : testing::Test {
    using State = KAutoLuaRuntime::State;

    CoreRig rig;
    KAutoLuaRuntime runtime;
    AutoSettings settings;
    KAutoSnapshot snapshot{.snapshot_seq = 7,
                           .session_epoch = 3,
                           .map_epoch = 4,
                           .world = {.ready = true},
                           .self = {.stable_id = 10001, .x = 5376, .y = 10752, .map_id = 1, .alive = true}};
    KAutoIntent intent;

    bool Load() {
        // Asked for on every load, since a failed runtime may have fallen back to another backend.
        runtime.SetBackend(AutoBackend::Script);
        return runtime.Load();
    }
    bool Begin(const std::string& code) {
        rig.folder.OpenPacks({ActingScript(code)});
        return Load() && runtime.Configure(9, settings) && runtime.Start();
    }
    bool Tick() {
        // 100 ms is just enough for the next tick to be due.
        snapshot.now_ms += 100;
        return runtime.Tick(snapshot, intent);
    }
    bool TickWith(const std::string& body) {
        return Begin("function Auto_OnTick(s, shadow)\n" + body + "\nend") && Tick();
    }

    /// The values of expressions in a tick, with blanks between them; or the error.
    std::string Evaluate(const std::string& expressions) {
        // The result can be ignored: if Begin fails, so does the tick, and Answer gives the error.
        // Join counts by arg.n to keep nil values, and strsub drops the leading blank.
        Begin(
            "function Join(...) local t = '' for i = 1, arg.n do t = t .. ' ' .. tostring(arg[i]) end return strsub(t, "
            "2) end\n"
            "function Auto_OnTick(s) return nil, Join(" +
            expressions + ") end");
        return Answer();
    }
    // A tick can also succeed after the fallback, so IsRunning is asked too.
    std::string Answer() { return Tick() && runtime.IsRunning() ? runtime.ProgressText() : runtime.Error(); }
};
