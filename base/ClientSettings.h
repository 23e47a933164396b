#pragma once

#include <array>
#include <cstdint>
#include <string>
#include <utility>
#include <vector>

/// What the client shares with its servers: addresses, keys and stamps. Read once at program start from
/// "ClientSettings.ini"; the practice server writes and reads the same file. A value that the file lacks, or that is not of its
/// kind, keeps the default given here, which fits the practice server.
struct ClientSettings {
    // --- The scrambler of both sessions ---------------------------------------------------------------------------------
    std::vector<uint32_t> scramblerTable{0x3c6ef372, 0xa54ff53a, 0x510e527f, 0x9b05688c,
                                         0x1f83d9ab, 0x5be0cd19, 0xcbbb9d5d};  ///< at least 4 words
    uint32_t scramblerAddend = 0x7f4a7c15;
    uint32_t keyMask = 0x5a17c0de;
    uint32_t keyAddend = 0x00c0ffee;

    /// Check words of outgoing messages while both session values are equal.
    struct CheckConstants {
        uint32_t walk = 0x11a3b7c1, run = 0x22b4c8d2, skill = 0x33c5d9e3, tradeRequest = 0x44d6eaf4;
        uint32_t dialogNpc = 0x55e7fb05, moneyMove = 0x66f80c16, tradeAnswer = 0x77091d27;
    } check;

    // --- Stored texts: addresses and version stamps in the scrambled form of dataChecksum -----------------------------
    std::array<std::pair<uint8_t, uint8_t>, 7> addressSwaps{
        {{0, 17}, {3, 28}, {5, 12}, {8, 31}, {10, 22}, {14, 26}, {19, 24}}};  ///< places of the 32 characters
    uint8_t addressMask = 0x15;                                               ///< 5 bits
    std::string versionStamp = "31802B63178b9F6J6~02414579I35740";    ///< "1.48"; for a version file that has none
    std::string acceptedStamps = "B6357G18623x4A1N4~F7J690I4D80295";  ///< "1.47 1.48"

    // --- The login gateway ----------------------------------------------------------------------------------------------
    uint16_t roleListKey = 0x3a5d;
    uint16_t selectRoleKey = 0x71c3;
    uint8_t selectRoleMask = 0xb6;
    std::string deleteRolePassword = "870429";

    // --- Addresses ------------------------------------------------------------------------------------------------------
    std::string defaultServer = "127.0.0.1";     ///< of the server list's default entry
    std::string updateSetup = "127.0.0.1:8011";  ///< asked for the newest package list; empty: the installed one counts
    std::string updateDefault = "127.0.0.1";     ///< stands in for an empty address of a downloaded manifest

    /// Says whether the program itself has an update, and the folder that holds it.
    std::string apkManifest = "http://127.0.0.1:8011/apk_update.ini", apkFolder = "http://127.0.0.1:8011/";
    std::string registerApi;    ///< of the account service; empty: registration is not available
    uint16_t topListPort = 80;  ///< of the web site on the chosen server that has the ranking list

    /// A stored file, else a packaged one. False: there is none, and the values stay.
    bool Load(const std::string& path = "/ClientSettings.ini");
    bool Save(const std::string& path = "/ClientSettings.ini") const;
};
extern ClientSettings g_ClientSettings;
