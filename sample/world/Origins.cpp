/*
 * Builds for each group a text of its task count and of the path and hash of each file it depends
 * on, found by following includes. A first pass over all groups collects their files and strikes
 * them from those of the world directory. What no group has claimed is then added to every group,
 * so a change there changes all texts.
 */
#include "sample/world/Origins.h"

#include "engine/io/Files.h"

#include <functional>
#include <set>
#include <sstream>

namespace fs = std::filesystem;

using Paths = std::set<fs::path>;

static std::string Read(const fs::path& file) { return std::string(engine::asText(engine::readFile(file.string()))); }

static Paths FilesOf(const fs::path& source) {
    if (fs::is_regular_file(source)) return {source};
    Paths files;
    if (fs::is_directory(source))
        for (const auto& entry : fs::recursive_directory_iterator(source))
            if (entry.is_regular_file()) files.insert(entry.path());
    return files;
}

/// The list of groups is in no origin: a new group would have all others made again.
static bool IsTheList(const fs::path& file) { return file.stem() == "Contents"; }

static void AddWithIncludes(Paths& files, const fs::path& file, const fs::path& root) {
    // The failed insert ends circles of includes and repeated visits.
    if (IsTheList(file) || !fs::exists(file) || !files.insert(file).second) return;
    // A header stands for its code too, so a change in either counts.
    if (file.extension() == ".h") AddWithIncludes(files, fs::path(file).replace_extension(".cpp"), root);
    constexpr std::string_view kInclude = "#include \"";
    std::istringstream text(Read(file));
    for (std::string line; std::getline(text, line);) {
        if (!line.starts_with(kInclude)) continue;
        // In `#include "base/a.h"` the name starts at 10 and the closing quote is at 18, which
        // gives 8 characters.
        const auto name = line.substr(kInclude.size(), line.find('"', kInclude.size()) - kInclude.size());
        if (name.starts_with("sample/") || name.starts_with("base/")) AddWithIncludes(files, root / name, root);
    }
}

std::vector<std::string> Origins(const std::vector<Group>& groups, const fs::path& root) {
    const fs::path world = root / "sample/world";
    Paths unnamed = FilesOf(world);
    std::vector<Paths> sources;
    for (const Group& group : groups) {
        Paths& files = sources.emplace_back();
        for (const auto& source : group.sources)
            for (const auto& file : FilesOf(world / source)) AddWithIncludes(files, file, root);
        for (const auto& file : files) unnamed.erase(file);
    }

    std::vector<std::string> origins;
    for (size_t i = 0; i < groups.size(); i++) {
        // Needs the finished first pass: a later group may still claim a file.
        for (const auto& file : unnamed) AddWithIncludes(sources[i], file, root);
        std::string& origin = origins.emplace_back(std::to_string(groups[i].tasks.size()) + " tasks\n");
        // The set is sorted, so the order of the directory listing does not matter.
        for (const auto& file : sources[i])
            origin += file.lexically_relative(root).string() + " " +
                      std::to_string(std::hash<std::string>()(Read(file))) + "\n";
    }
    return origins;
}
