#include "sample/world/World.h"

#include "sample/world/Contents.h"
#include "sample/world/WorldFiles.h"

#include <algorithm>
#include <atomic>
#include <fcntl.h>
#include <filesystem>
#include <fstream>
#include <functional>
#include <future>
#include <initializer_list>
#include <stdexcept>
#include <sys/file.h>
#include <thread>
#include <unistd.h>

namespace fs = std::filesystem;

using Task = std::function<void(WorldFiles&)>;

/// Runs the tasks on all processors; the first failure is thrown once all have ended.
static void RunAll(const std::vector<Task>& tasks, WorldFiles& files) {
    std::atomic<size_t> next = 0;
    std::vector<std::future<void>> workers;
    for (unsigned i = 0; i < std::max(1u, std::thread::hardware_concurrency()); i++)
        workers.push_back(std::async(std::launch::async, [&] {
            for (size_t task; (task = next++) < tasks.size();) tasks[task](files);
        }));
    for (auto& worker : workers) worker.wait();
    for (auto& worker : workers) worker.get();
}

static std::vector<fs::path> FilesBelow(const std::string& folder) {
    std::vector<fs::path> files;
    for (const auto& entry : fs::recursive_directory_iterator(folder))
        if (entry.is_regular_file()) files.push_back(entry.path());
    std::ranges::sort(files);
    return files;
}

/// Tells all that a world is made from: the texts, the code here, and that which writes encodings, packs and sprites.
static std::string Origin() {
    std::string origin;
    for (const char* part : {"/sample/world", "/base/file", "/base/text"})
        for (const fs::path& file : FilesBelow(std::string(SOURCE_FOLDER) + part))
            origin += fs::relative(file, SOURCE_FOLDER).string() + " " +
                      std::to_string(std::hash<std::string_view>()(engine::asText(engine::readFile(file.string())))) +
                      "\n";
    return origin;
}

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

/// In the order in which they begin: what takes longest comes first.
static std::vector<Task> AllTasks() {
    std::vector<Task> tasks = {MakeDecorations, MakePlaces};
    const auto addEach = [&](std::initializer_list<int> numbers, void (*make)(WorldFiles&, int)) {
        for (const int number : numbers) tasks.push_back([=](WorldFiles& files) { make(files, number); });
    };
    addEach({0, 1, 2, 3, 4}, MakeRoles);
    addEach({0, 1, 2}, MakeLoaderPicture);
    addEach({0, 1}, MakeBackground);
    addEach({12, 14, 16}, MakeGlyphAtlases);
    tasks.insert(tasks.end(), {MakeBoards, MakeButtons, MakeUpdatePictures, MakeFonts, MakeSounds, MakeTexts});
    return tasks;
}

void MakeWorld(const std::string& folder) {
    const FolderLock lock(folder);
    const std::string origin = Origin();
    if (engine::asText(engine::readFile(folder + "/origin")) == origin) return;
    if (fs::exists(folder) && !fs::is_empty(folder) && !fs::exists(folder + "/origin"))
        throw std::runtime_error(folder + " holds something else");

    // Made beside the folder, so that who reads the last world never meets half of the next one.
    const std::string next = folder + ".next", last = folder + ".last";
    fs::remove_all(next);
    fs::remove_all(last);
    WorldFiles files(next);
    RunAll(AllTasks(), files);
    files.Finish();
    std::ofstream(next + "/origin") << origin;
    if (fs::exists(folder)) fs::rename(folder, last);
    fs::rename(next, folder);
    fs::remove_all(last);
}
