/*
 * Reads the sources under SourceFolder() and fails for each include that names a folder its own
 * may not use. kAllowed is built once, before the tests; ForbiddenIncludes holds one source
 * against it, and the second test feeds it a short text to show that a breach is found.
 */
#include "tests/Folders.h"

#include <algorithm>
#include <filesystem>
#include <fstream>
#include <gtest/gtest.h>
#include <map>
#include <set>
#include <string>
#include <vector>

namespace fs = std::filesystem;

// What each folder may include besides itself. The house is a tower: a folder sees those below it, never those above.
static const std::map<std::string, std::set<std::string>> kAllowed = [] {
    std::map<std::string, std::set<std::string>> allowed;
    std::set<std::string> below;
    for (const char* folder :
         {"engine", "lua4", "base", "net", "core", "scene", "widgets", "assistant", "game", "ui", "startup", "app"}) {
        // Stored before the folder joins below, so no set holds its own folder; core gets engine,
        // lua4, base and net.
        allowed[folder] = below;
        below.insert(folder);
    }
    // The loop gave it engine, but the interpreter stands alone.
    allowed["lua4"] = {};
    allowed["sample"] = {"engine", "base"};  // the practice server must not share the client's wire code
    return allowed;
}();

static std::vector<std::string> ForbiddenIncludes(const std::string& folder, std::istream& source) {
    std::vector<std::string> found;
    for (std::string line; std::getline(source, line);) {
        if (!line.starts_with("#include \"")) continue;
        // 10 is the length of #include with its space and opening quote; "base/file/KFile.h" then
        // yields the folder base.
        const auto name = line.substr(10, line.find('"', 10) - 10);
        const auto target = name.substr(0, name.find('/'));
        // Targets that are no key of kAllowed, such as tests or a bare file name, pass.
        if (target != folder && kAllowed.contains(target) && !kAllowed.at(folder).contains(target))
            found.push_back(name);
    }
    return found;
}

TEST(Includes, PointDownTheHouse) {
    for (const auto& [folder, allowed] : kAllowed) {
        const auto root = fs::path(SourceFolder()) / folder;
        if (!fs::exists(root)) continue;
        for (const auto& entry : fs::recursive_directory_iterator(root)) {
            if (entry.path().extension() != ".cpp" && entry.path().extension() != ".h") continue;
            std::ifstream source(entry.path());
            for (const auto& name : ForbiddenIncludes(folder, source))
                ADD_FAILURE() << entry.path().lexically_relative(SourceFolder()) << " includes " << name;
        }
    }
}

TEST(Includes, AnArrowUpIsSeen) {
    std::istringstream source("#include \"base/file/KFile.h\"\n#include \"game/GameScene.h\"\n#include <vector>\n");
    EXPECT_EQ(ForbiddenIncludes("core", source), std::vector<std::string>{"game/GameScene.h"});
}
