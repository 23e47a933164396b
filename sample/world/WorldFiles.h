#pragma once

#include "base/file/PackWriter.h"
#include "engine/io/Files.h"

#include <map>
#include <mutex>
#include <string>

/// Takes the finished files of the sample world and lays them out as the client and the update server find them:
/// "assets/" holds what is packaged with the client, "update/" what the server publishes. Any thread may add files.
class WorldFiles {
public:
    explicit WorldFiles(std::string folder) : m_folder(std::move(folder)) {}

    void Package(const std::string& name, const engine::Bytes& bytes) { Write("assets/" + name, bytes); }
    void Publish(const std::string& name, const engine::Bytes& bytes) { Write("update/" + name, bytes); }

    /// An element of a pack archive such as "ui.pak". The path is a game path; Chinese parts of it are GBK.
    void Pack(const std::string& pack, const std::string& gamePath, engine::Bytes bytes);

    /// Writes the archives and the two lists that name them.
    void Finish();

private:
    void Write(const std::string& name, const engine::Bytes& bytes);

    std::string m_folder;
    std::mutex m_lock;  ///< guards m_packs
    std::map<std::string, std::map<std::string, engine::Bytes>> m_packs;
};
