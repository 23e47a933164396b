#include "sample/world/World.h"

#include "base/text/Literals.h"
#include "sample/world/Art.h"
#include "sample/world/FlareArt.h"
#include "sample/world/FontFile.h"
#include "sample/world/WorldFiles.h"

#include <algorithm>
#include <atomic>
#include <fcntl.h>
#include <filesystem>
#include <fstream>
#include <functional>
#include <future>
#include <mutex>
#include <stdexcept>
#include <sys/file.h>
#include <thread>
#include <unistd.h>

namespace fs = std::filesystem;

// --- Texts -----------------------------------------------------------------------------------------------------------------

static std::vector<fs::path> FilesBelow(const std::string& folder) {
    std::vector<fs::path> files;
    for (const auto& entry : fs::recursive_directory_iterator(folder))
        if (entry.is_regular_file()) files.push_back(entry.path());
    std::ranges::sort(files);
    return files;
}

/// The region file holds both encodings: titles of regions are TCVN3, those of servers UTF-8.
static std::string InGameEncoding(const std::string& path, std::string_view text) {
    if (!path.ends_with("qombclient.ini")) return Tcvn3(text);
    std::string mixed;
    while (!text.empty()) {
        const auto line = text.substr(0, text.find('\n') + 1);
        mixed += line.starts_with("Region_") ? Tcvn3(line) : std::string(line);
        text.remove_prefix(line.size());
    }
    return mixed;
}

/// "packaged/..." stays UTF-8 and goes beside the client, "game/..." goes into the packs.
static void MakeTexts(WorldFiles& files) {
    const std::string folder = SOURCE_FOLDER "/sample/world/texts";
    for (const fs::path& file : FilesBelow(folder)) {
        const std::string path = fs::relative(file, folder).string();
        const engine::Bytes bytes = engine::readFile(file.string());
        if (path.starts_with("packaged/")) {
            files.Package(path.substr(9), bytes);
            continue;
        }
        std::string gamePath = path.substr(4);  // from the separator on
        const std::string text = InGameEncoding(gamePath, engine::asText(bytes));
        std::ranges::replace(gamePath, '/', '\\');
        files.Pack(gamePath.starts_with("\\ui\\") ? "uisetting.pak" : "script.pak", Gbk(gamePath),
                   {text.begin(), text.end()});
    }
}

// --- Sounds ----------------------------------------------------------------------------------------------------------------

struct SoundSource {
    const char *name, *source;
};

static void MakeSounds(WorldFiles& files) {
    constexpr SoundSource kEffects[] = {
        {"open", "inventory/inventory_page"},
        {"close", "inventory/inventory_book"},
        {"click", "inventory/inventory_wood"},
        {"assign", "inventory/inventory_gem"},
        {"pickup", "flying_loot"},
        {"drop", "inventory/inventory_object"},
        {"coins", "inventory/inventory_coins"},
        {"potion", "powers/potion"},
        {"levelup", "level_up"},
        {"quickitem", "inventory/inventory_potion"},
    };
    for (const auto& [name, source] : kEffects)
        files.Pack("sound.pak", std::string("\\sound\\ui\\") + name + ".ogg",
                   engine::readFile(FlareFile(std::string("soundfx/") + source + ".ogg")));

    // The client takes music by these names only; what is inside decides how it is read.
    constexpr SoundSource kMusic[] = {{"music001.mp3", "title_theme"},
                                      {"music002.mp3", "magical_theme"},
                                      {"music003.mp3", "safe_room_theme"},
                                      {"start.mp3", "dungeon_theme"}};
    std::string list;
    for (const auto& [name, source] : kMusic) {
        files.Publish(std::string("music/") + name,
                      engine::readFile(FlareFile(std::string("music/") + source + ".ogg")));
        list += std::string(name) + "\r\n";
    }
    files.Publish("data/musiclist.txt", {list.begin(), list.end()});
}

static void MakeFonts(WorldFiles& files) {
    files.Package("fonts/VNCOUR.TTF", UnicodeFont());
    files.Package("fonts/VNCOUR_TCVN3.ttf", Tcvn3Font());
    for (const int size : {12, 14, 16}) MakeGlyphAtlases(files, size);
}

// --- All together ----------------------------------------------------------------------------------------------------------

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

/// Tells all that a world is made from: the texts, the code here, and that which writes packs and sprites.
static std::string Origin() {
    std::string origin;
    for (const char* part : {"/sample/world", "/base/file"})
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

void MakeWorld(const std::string& folder) {
    const FolderLock lock(folder);
    const std::string stamp = folder + "/origin", origin = Origin();
    if (engine::asText(engine::readFile(stamp)) == origin) return;
    if (fs::exists(folder) && !fs::is_empty(folder) && !fs::exists(stamp))
        throw std::runtime_error(folder + " holds something else");
    fs::create_directories(folder);
    std::ofstream(stamp) << "unfinished";
    for (const char* part : {"/assets", "/update"}) fs::remove_all(folder + part);

    std::vector<Task> tasks = {MakeDecorations, MakePlaces};  // what takes longest comes first
    const auto addEach = [&](int count, void (*make)(WorldFiles&, int)) {
        for (int i = 0; i < count; i++) tasks.push_back([=](WorldFiles& files) { make(files, i); });
    };
    addEach(5, MakeRoles);
    addEach(3, MakeLoaderPicture);
    addEach(2, MakeBackground);
    tasks.insert(tasks.end(), {MakeBoards, MakeButtons, MakeUpdatePictures, MakeFonts, MakeSounds, MakeTexts});
    WorldFiles files(folder);
    RunAll(tasks, files);
    files.Finish();
    std::ofstream(stamp) << origin;
}
