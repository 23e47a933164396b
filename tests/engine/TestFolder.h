#pragma once

#include <filesystem>
#include <fstream>
#include <stdlib.h>
#include <string>
#include <string_view>

/// A fresh folder on disk that goes with its test.
struct TestFolder {
    std::string path = make();  // ends with "/"

    TestFolder() = default;
    TestFolder(const TestFolder&) = delete;
    ~TestFolder() {
        std::error_code error;
        std::filesystem::remove_all(path, error);
    }

    std::string write(const std::string& name, std::string_view content) const {
        const std::filesystem::path file = path + name;
        std::filesystem::create_directories(file.parent_path());
        std::ofstream(file, std::ios::binary) << content;
        return file;
    }

private:
    static std::string make() {
        auto name = (std::filesystem::temp_directory_path() / "engine-XXXXXX").string();
        return std::string(mkdtemp(name.data())) + "/";
    }
};
