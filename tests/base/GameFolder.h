#pragma once

#include "base/file/KPakList.h"
#include "base/file/PackWriter.h"
#include "base/file/Path.h"
#include "engine/io/Files.h"

#include <cstdlib>
#include <filesystem>
#include <fstream>
#include <string>
#include <string_view>
#include <vector>

/// The game's files for one test: a fresh root folder, packaged files, and packs. All are gone with the object.
class GameFolder {
public:
    GameFolder() {
        std::string name = (std::filesystem::temp_directory_path() / "game.XXXXXX").string();
        m_path = mkdtemp(name.data());
        std::filesystem::create_directory(m_path + "/packaged");
        engine::setFolders(m_path + "/packaged", m_path + "/root");
        g_SetRootPath();
        g_SetFilePath("/");
    }
    ~GameFolder() {
        g_pPakList->Close();
        std::filesystem::remove_all(m_path);
    }
    GameFolder(const GameFolder&) = delete;

    void AddLoose(const std::string& name, std::string_view bytes) { Write("/root/" + name, bytes); }
    void AddPackaged(const std::string& name, std::string_view bytes) { Write("/packaged/" + name, bytes); }

    /// Opens these packs as the pack list, the first one first. Returns the number opened.
    int OpenPacks(const std::vector<engine::Bytes>& packs) {
        std::string list = "[Package]\r\nPath=\\data\r\n";
        for (size_t i = 0; i < packs.size(); i++) {
            AddLoose("data/" + std::to_string(i) + ".pak", engine::asText(packs[i]));
            list += std::to_string(i) + "=" + std::to_string(i) + ".pak\r\n";
        }
        AddLoose("data/package.ini", list);
        return g_pPakList->Open("\\data\\package.ini");
    }

private:
    void Write(const std::string& name, std::string_view bytes) {
        const std::filesystem::path path = m_path + name;
        std::filesystem::create_directories(path.parent_path());
        std::filesystem::remove(path);  // whoever reads the old file goes on reading it
        std::ofstream(path, std::ios::binary) << bytes;
    }

    std::string m_path;
};
