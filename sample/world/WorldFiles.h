#pragma once

#include "base/file/PackWriter.h"
#include "engine/io/Files.h"

#include <map>
#include <mutex>
#include <string>

/// Takes finished files of the sample world and lays them out as their readers find them: "assets/" holds what is packaged
/// with the client, "update/" what the practice server publishes, "server/" what it reads. Any thread may add files.
class WorldFiles {
public:
    explicit WorldFiles(std::string folder) : m_folder(std::move(folder)) {}

    void Package(const std::string& name, const engine::Bytes& bytes) { Write("assets/" + name, bytes); }
    void Publish(const std::string& name, const engine::Bytes& bytes) { Write("update/" + name, bytes); }
    void Write(const std::string& path, const engine::Bytes& bytes);  ///< anywhere in the world's folder

    /// An element of a pack archive such as "ui.pak". The path is a game path; Chinese parts of it are GBK.
    void Pack(const std::string& pack, const std::string& gamePath, const engine::Bytes& bytes);
    /// The same for a large sprite, of which the client then reads only the frames that it shows.
    void PackSplit(const std::string& pack, const std::string& gamePath, const engine::Bytes& sprite);

    void WritePacks();
    void ListPacks();  ///< writes the two lists that name all archives in the folder

private:
    void Keep(const std::string& pack, const std::string& gamePath, PackWriter element);

    std::string m_folder;
    std::mutex m_lock;                                                 ///< guards m_packs
    std::map<std::string, std::map<std::string, PackWriter>> m_packs;  ///< each element is packed by who brings it
};
