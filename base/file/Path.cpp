/*
 * Turns game paths into full paths, pack names and disk paths, and names into ids. Root and
 * sub-folder are shared by all threads; the functions lock the mutex only while they touch them
 * and work on copies otherwise. The mutex cannot be locked twice by one thread, so g_GetFullPath
 * must not call g_GetRootPath while it holds it.
 */
#include "base/file/Path.h"

#include "base/common/KStrBase.h"
#include "engine/io/Files.h"

#include <algorithm>
#include <mutex>

namespace {

struct PathState {
    std::mutex mutex;
    std::string root;
    std::string folder = "/";  // slashes only; ends with one unless it is empty
};

// Built at the first call, so paths can be used even while other static objects are being set up.
PathState& State() {
    static PathState state;
    return state;
}

bool IsSeparator(char c) { return c == '\\' || c == '/'; }
bool BeginsWithSeparator(std::string_view path) { return !path.empty() && IsSeparator(path.front()); }
bool HasDrive(std::string_view path) { return path.size() > 1 && path[1] == ':'; }

// The separator after the folder must be there: "/data/game2/x" is not below "/data/game", and
// neither is the folder itself.
bool IsBelow(std::string_view path, std::string_view folder) {
    return !folder.empty() && path.size() > folder.size() && path.starts_with(folder) && path[folder.size()] == '/';
}

}  // namespace

// Each byte is weighted by its place, so "ab" and "ba" differ. "a" gives 97, times 0xFFFFFFEF in
// 32 bits 0xFFFFF98F, and after the last step 0xEDCBAFF7. An empty name gives 0x12345678. The ids
// are stored in packs, so the arithmetic must stay exactly as it is, wrapping included.
uint32_t g_FileName2Id(std::string_view name) {
    uint32_t id = 0, place = 0;
    for (const char c : name) {
        id += ++place * static_cast<uint32_t>(static_cast<int8_t>(c));  // bytes from 0x80 on count negative
        // One subtraction is enough, as twice this number is more than 32 bits can hold.
        if (id >= 0x8000000B) id -= 0x8000000B;
        id *= 0xFFFFFFEF;
    }
    return id ^ 0x12345678;
}

void g_SetRootPath(std::string_view path) {
    std::string root(path.empty() ? engine::storage() : path);
    if (!root.empty() && IsSeparator(root.back())) root.pop_back();
    std::lock_guard lock(State().mutex);
    State().root = std::move(root);
}

std::string g_GetRootPath() {
    std::lock_guard lock(State().mutex);
    return State().root;
}

void g_SetFilePath(std::string_view folder) {
    if (BeginsWithSeparator(folder)) folder.remove_prefix(1);
    std::string path(folder);
    if (!path.empty() && !IsSeparator(path.back())) path += '/';
    path = g_SlashPath(RemoveAllPointPath(std::move(path)));
    std::lock_guard lock(State().mutex);
    State().folder = std::move(path);
}

// With the root "/game" and the folder "ui/", "a.txt" and "./a.txt" become "/game/ui/a.txt",
// "\a.txt" becomes "/game\a.txt", and "/game/b.txt" stays.
std::string g_GetFullPath(std::string_view gamePath) {
    std::lock_guard lock(State().mutex);
    const auto& [mutex, root, folder] = State();
    if (HasDrive(gamePath) || IsBelow(gamePath, root)) return std::string(gamePath);
    if (BeginsWithSeparator(gamePath)) return root + std::string(gamePath);
    if (gamePath.starts_with("./") || gamePath.starts_with(".\\")) gamePath.remove_prefix(2);
    if (HasDrive(folder)) return folder + std::string(gamePath);
    return root + (BeginsWithSeparator(folder) ? "" : "/") + folder + std::string(gamePath);
}

std::string g_GetPackPath(std::string_view gamePath) {
    if (BeginsWithSeparator(gamePath)) gamePath.remove_prefix(1);
    return g_StrLower(RemoveAllPointPath(std::string(gamePath)));
}

std::string g_GetDiskPath(std::string_view gamePath) {
    // Separators are made "/" first, because RemoveAllPointPath finds only "/../" and "/./".
    const auto path = RemoveAllPointPath(g_SlashPath(g_GetFullPath(gamePath)));
    const auto root = g_GetRootPath();
    return IsBelow(path, root) ? engine::placeIgnoringCase(root, std::string_view(path).substr(root.size())) : path;
}

std::optional<std::string> g_GetOutsidePath(std::string_view name) {
    const auto root = g_GetRootPath();
    // Changing separators keeps the length, so the root's size can be cut from the name as
    // written.
    if (IsBelow(g_SlashPath(name), root)) name.remove_prefix(root.size());
    name = SkipSeparators(name);
    // The test for c >= 0 lets bytes from 0x80 on through where char is signed; GBK and UTF-8
    // names need them.
    const auto refused = [](char c) { return c == ':' || (c >= 0 && c < ' '); };
    if (name.empty() || std::ranges::any_of(name, refused)) return {};
    // The added slashes let ".." be found at either end too: "a/.." is searched as "/a/../", while
    // "a..b" passes.
    if (("/" + g_SlashPath(name) + "/").find("/../") != std::string::npos) return {};
    // The leading separator makes g_GetFullPath start at the root and not in the sub-folder.
    return "\\" + std::string(name);
}

std::string g_ExtractFilePath(std::string_view path) {
    const auto end = path.find_last_of("\\/");
    return std::string(path.substr(0, end == path.npos ? 0 : end));
}

// Without a separator npos + 1 wraps to 0, which gives the whole path.
std::string g_ExtractFileName(std::string_view path) { return std::string(path.substr(path.find_last_of("\\/") + 1)); }

std::string g_SlashPath(std::string_view path) {
    std::string result(path);
    std::ranges::replace(result, '\\', '/');
    return result;
}

std::string_view SkipSeparators(std::string_view path) {
    // A path of separators alone gives npos, which the minimum turns into an empty rest.
    return path.substr(std::min(path.find_first_not_of("\\/"), path.size()));
}

std::string RemoveAllPointPath(std::string path) {
    for (size_t at; (at = path.find("/../")) != path.npos;) {
        const auto parent = at == 0 ? path.npos : path.find_last_of("\\/", at - 1);
        const auto from = parent == path.npos ? 0 : parent;
        // Takes out the parent with its separator and "/..", and keeps the slash behind: in
        // "a/b/../c" `at` is 3 and `from` 1, so 5 characters go and "a/c" is left. With nothing
        // above, "/../x" becomes "/x".
        path.erase(from, at + 3 - from);
    }
    for (size_t at; (at = path.find("/./")) != path.npos;) path.erase(at, 2);
    return path;
}

// --- Nothing calls these yet -----------------------------------------------------------------------------------------

std::string g_GetFilePath() {
    std::lock_guard lock(State().mutex);
    return State().folder;
}

std::string g_GetHalfPath(std::string_view gamePath) {
    if (BeginsWithSeparator(gamePath)) return std::string(gamePath);
    return "/" + g_GetFilePath() + std::string(gamePath);
}

std::string g_UnitePathAndName(std::string_view path, std::string_view name) {
    if (name.starts_with('\\')) name.remove_prefix(1);
    return std::string(path) + "\\" + std::string(name);
}

std::string g_ChangeFileExt(std::string_view path, std::string_view extension) {
    return std::string(path.substr(0, path.find('.'))) + "." + std::string(extension);
}
