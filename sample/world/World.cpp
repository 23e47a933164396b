#include "sample/world/World.h"

#include "sample/world/Origins.h"
#include "sample/world/Parallel.h"
#include "sample/world/WorldFiles.h"

#include <deque>
#include <fcntl.h>
#include <filesystem>
#include <fstream>
#include <stdexcept>
#include <sys/file.h>
#include <unistd.h>

// Each group has a folder below "groups/", with its files and its origin. The world's own files are links to those.

namespace fs = std::filesystem;

/// Keeps others who want the same world waiting until it is there.
class FolderLock {
public:
    explicit FolderLock(const std::string& folder) {
        fs::create_directories(fs::absolute(folder).parent_path());
        m_file = open((folder + ".lock").c_str(), O_CREAT | O_RDWR | O_CLOEXEC, 0666);
        if (m_file < 0 || flock(m_file, LOCK_EX) != 0) throw std::runtime_error("cannot lock " + folder);
    }
    ~FolderLock() { close(m_file); }
    FolderLock(const FolderLock&) = delete;

private:
    int m_file;
};

static bool IsMadeFrom(const fs::path& folder, const std::string& origin) {
    return engine::asText(engine::readFile(folder / "origin")) == origin;
}

static void LinkFiles(const fs::path& from, const fs::path& to) {
    if (fs::exists(from)) fs::copy(from, to, fs::copy_options::recursive | fs::copy_options::create_hard_links);
}

static void MakeGroups(const std::vector<const Group*>& groups, const fs::path& folder) {
    std::deque<WorldFiles> files;
    std::vector<std::pair<const Task*, WorldFiles*>> work;
    for (const Group* group : groups) {
        files.emplace_back(folder / group->name);
        for (const Task& task : group->tasks) work.emplace_back(&task, &files.back());
    }
    InParallel(work.size(), [&](size_t i) { (*work[i].first)(*work[i].second); });
    InParallel(files.size(), [&](size_t i) { files[i].WritePacks(); });
}

/// Fills the folder `next`, with as much of the world `last` as still holds.
static void MakeNext(const fs::path& next, const fs::path& last, const std::vector<Group>& groups,
                     const std::vector<std::string>& origins) {
    std::vector<const Group*> changed;
    for (size_t i = 0; i < groups.size(); i++) {
        const auto own = fs::path("groups") / groups[i].name;
        fs::create_directories(next / own);
        if (IsMadeFrom(last / own, origins[i])) {
            LinkFiles(last / own, next / own);
        } else {
            std::ofstream(next / own / "origin") << origins[i];
            changed.push_back(&groups[i]);
        }
    }
    MakeGroups(changed, next / "groups");
    for (const Group& group : groups)  // fails where two groups have a file or a pack of one name
        for (const char* part : {"assets", "update", "server"})
            LinkFiles(next / "groups" / group.name / part, next / part);
    WorldFiles(next).ListPacks();
}

void MakeWorld(const std::string& folder, const std::vector<Group>& groups, const std::string& root) {
    const FolderLock lock(folder);
    const auto origins = Origins(groups, root);
    std::string whole;
    for (size_t i = 0; i < groups.size(); i++) whole += groups[i].name + ": " + origins[i];
    if (IsMadeFrom(folder, whole)) return;
    if (fs::exists(folder) && !fs::is_empty(folder) && !fs::exists(folder + "/origin"))
        throw std::runtime_error(folder + " holds something else");

    // Made beside the folder, so that who reads the last world never meets half of the next one.
    const std::string next = folder + ".next", last = folder + ".last";
    fs::remove_all(next);
    fs::remove_all(last);
    MakeNext(next, folder, groups, origins);
    std::ofstream(next + "/origin") << whole;
    if (fs::exists(folder)) fs::rename(folder, last);
    fs::rename(next, folder);
    fs::remove_all(last);
}

void MakeWorld(const std::string& folder) { MakeWorld(folder, AllGroups(), SOURCE_FOLDER); }
