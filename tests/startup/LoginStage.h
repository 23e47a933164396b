/*
 * Prepares the global state that login scenes read and takes it back after each test. The
 * constructor writes the files, loads the core texts and points g_pClient at the fixture's own
 * client; TearDown runs while that client still exists, leaves the servers and clears the pointer,
 * the login choices, the roles and the texts. Without this a later test would find the leftovers
 * or a pointer to a destroyed client.
 */
#pragma once

#include "base/ClientState.h"
#include "base/LoginChoices.h"
#include "base/text/CoreStrings.h"
#include "base/text/Translate.h"
#include "engine/app/App.h"
#include "engine/test/Stage.h"
#include "net/CGameClient.h"
#include "startup/login/LoginRecords.h"
#include "tests/startup/LoginFiles.h"

#include <gtest/gtest.h>
#include <string>

/// A stage for the login scenes: their pictures, a network client, and core texts that are their own keys.
class LoginStage : public testing::Test {
protected:
    LoginStage() {
        files.AddSprite("\\ui\\spr\\talk.spr", {400, 120});
        for (const char* box : {"login\\loginbox", "selserver\\selserverbox"})
            files.AddSprite("\\ui\\" + std::string(box) + ".spr", {300, 200});
        for (const char* button : {"login\\btn_login", "login\\btn_logout", "selserver\\btn_cancel_giant"})
            files.AddSprite("\\ui\\" + std::string(button) + ".spr", {100, 30, 3});
        files.AddPackagedPicture("ui/selserver.png", 500, 424);

        std::string table = "key\tvalue\r\n";
        for (const std::string key : {"G_LOGIN_INVALID_MIN", "G_LOGIN_INVALID_STRING", "G_LOGIN_INVALID_SERVER",
                                      "G_TEXT_WRONG_VERSION", "G_ERROR_LOAD_FILE"})
            table += key + "\t" + key + "\r\n";
        files.AddLoose("update10/stringtable_core.txt", table);
        // Emptied first so that no text of an earlier test remains, and loaded only after the
        // table has been written.
        strCoreInfo = {};
        _clientlanguage = 2;
        strCoreInfo.Load();
        g_pClient = &client;
    }
    void TearDown() override {  // before a test's own server waits for its end
        LeaveServers();
        g_pClient = nullptr;
        m_ClientChoices = {};
        m_RoleList.clear();
        strCoreInfo = {};
    }

    engine::test::Stage stage;
    LoginFiles files;
    CGameClient client;
};
