// Nothing calls these yet.

#pragma once

#include "base/script/KLuaScript.h"
#include "base/script/StepScriptText.h"

#include <deque>
#include <list>
#include <memory>
#include <string>
#include <string_view>

/// A story script: the lines of its function "main" run one after the other, a few at each step, so that it can wait across
/// frames and for events. Each line runs on its own and sees no locals of others.
class KStepLuaScript : public KLuaScript {
public:
    enum Step { Finished, Running, Waiting, Pausing, WaitingForEvent };

    bool Load(const std::string& path, PackName form = PackName::Any) override;
    bool Active();  ///< one step; true once the script has finished

    int Id() const { return m_id; }
    Step GetStep() const { return m_step; }

    /// For the functions that the script calls on itself.
    void SetStep(Step step) { m_step = step; }
    void GotoLabel(std::string_view label);  ///< goes on behind it; nothing when there is no such label
    void WaitForEvent(std::string name);

    /// Calls the script's function "On" + name at its next step, with the sender's id, or 0, and the data.
    bool AddMessage(int sender, std::string name, std::string data);

private:
    struct Message {
        int sender;
        std::string name, data;
    };
    void Deliver();

    static int s_lastId;
    const int m_id = ++s_lastId;
    StepScriptText m_text{""};
    size_t m_next = 0;  ///< line to run next
    Step m_step = Running;
    std::string m_event;
    std::deque<Message> m_messages;
};

/// The step scripts that run. A script starts the first ones through NewScript of the native functions.
class KScriptList {
public:
    KStepLuaScript* NewScript(std::string_view path);  ///< relative names lie in "\script"; null when it does not load
    KStepLuaScript* GetScript(lua_State* L) const;
    KStepLuaScript* GetScript(int id) const;
    void Activate();  ///< one step of each
    void SendMessage(const std::string& name, const std::string& data);

private:
    std::list<std::unique_ptr<KStepLuaScript>> m_scripts;
};

extern KScriptList g_StoryScriptList;
