/*
 * Runs an HTTP server over a folder beside the packaged files and fills that folder with what an
 * update consists of. Publish stores one file; PublishPacks stores packs and then writes the
 * manifest and the pack list from the same numbering, so the two agree. A client under test finds
 * the server through the global settings.
 */
#pragma once

#include "base/ClientSettings.h"
#include "sample/server/HttpServer.h"
#include "startup/update/PakHashCache.h"
#include "tests/base/GameFolder.h"

#include <map>
#include <string>
#include <string_view>

/// A client's fresh root folder, and an update server on this machine that the client's settings name.
class UpdateServer : public GameFolder {
public:
    HttpServer server;

    UpdateServer() {
        // Made first, so that serving starts on a folder that exists even before anything is
        // published.
        std::filesystem::create_directories(Folder());
        server.ServeFolder(Folder());
        g_ClientSettings.updateSetup = server.Address();
    }
    // The settings are global; without this the next test would inherit this server's address.
    ~UpdateServer() { g_ClientSettings = {}; }

    void Publish(const std::string& name, std::string_view bytes) { AddPackaged("../published/" + name, bytes); }

    /// Puts packs on the server, with the manifest and the pack list that name them. Returns the manifest.
    std::string PublishPacks(const std::map<std::string, engine::Bytes>& packs) {
        std::string manifest = "[Package]\r\nPath=\\data\r\ndown=" + server.Address() + "\r\n";
        std::string list = "[list]\r\ncount=" + std::to_string(packs.size()) + "\r\n";
        int number = 0;
        for (const auto& [name, bytes] : packs) {
            // Has to come before the list entry, which hashes the file as it lies in the served
            // folder.
            Publish("data/" + name, engine::asText(bytes));
            const auto key = "pak_" + std::to_string(number);
            manifest += std::to_string(number++) + "=" + name + "\r\n";
            list += key + "=data/" + name + "\r\n" + key + "_size=" + std::to_string(bytes.size()) + "\r\n" + key +
                    "_r=" + ZqPakUpdate::HashFile(Folder() + "/data/" + name)->sha256 + "\r\n";
        }
        Publish("package.ini", manifest);
        Publish("data/paklist.ini", list);
        return manifest;
    }

    static std::string Stored(const std::string& name) {
        return std::string(engine::asText(engine::readFile(engine::storage() + name)));
    }

private:
    static std::string Folder() {
        return std::filesystem::path(engine::packagedFolder() + "../published").lexically_normal();
    }
};
