#include "startup/update/UpdateJournal.h"

#include "base/file/KFile.h"
#include "engine/io/Files.h"

#include <algorithm>
#include <cstdio>
#include <filesystem>
#include <optional>
#include <sstream>
#include <vector>

// The journal holds a line for each file, in the order of publication: "1" when it had a predecessor, else "0", a tab, and its
// full path.

namespace {

struct Entry {
    bool existed;
    std::string target;
};

std::string BackupOf(const std::string& target) { return target + ".update.bak"; }

bool Remove(const std::string& path) {
    std::error_code error;
    std::filesystem::remove(path, error);
    return !error;
}

bool Rename(const std::string& from, const std::string& to) { return std::rename(from.c_str(), to.c_str()) == 0; }

void RemoveBackups(std::span<const Entry> entries) {
    for (const auto& entry : entries) Remove(BackupOf(entry.target));
}

bool IsInDataFolder(std::string_view target, const std::string& rootPath) {
    if (!target.starts_with(rootPath)) return false;
    target.remove_prefix(rootPath.size());
    return (target.starts_with("data/") || target.starts_with("data\\")) && target.find("..") == target.npos &&
           target.find('\t') == target.npos;
}

/// Nothing when a single line is bad.
std::optional<std::vector<Entry>> ReadJournal(const std::string& journal, const std::string& rootPath) {
    std::vector<Entry> entries;
    std::istringstream lines{std::string(engine::asText(engine::readFile(journal)))};
    for (std::string line; std::getline(lines, line);) {
        if (line.ends_with('\r')) line.pop_back();
        const bool existed = line.starts_with("1\t");
        if (!existed && !line.starts_with("0\t")) return {};
        entries.push_back({existed, line.substr(2)});
        if (!IsInDataFolder(entries.back().target, rootPath)) return {};
    }
    return entries;
}

bool WriteJournal(const std::string& journal, std::span<const Entry> entries) {
    std::string text;
    for (const auto& [existed, target] : entries) text += std::string(existed ? "1" : "0") + "\t" + target + "\n";
    return KFile::Save(journal, text);
}

bool Restore(const Entry& entry) {
    if (!entry.existed) return Remove(entry.target);
    return engine::fileSize(BackupOf(entry.target)) > 0 && CopyUpdateFile(BackupOf(entry.target), entry.target);
}

}  // namespace

bool PublishValidatedFiles(std::span<const ZqValidatedUpdateFile> files, const std::string& journal,
                           const std::string& rootPath) {
    std::vector<Entry> entries;
    for (const auto& file : files) {
        entries.push_back({engine::fileSize(file.target) > 0, file.target});
        if (entries.back().existed && !CopyUpdateFile(file.target, BackupOf(file.target))) {
            RemoveBackups(entries);
            return false;
        }
    }
    if (!WriteJournal(journal, entries)) {
        RemoveBackups(entries);
        return false;
    }

    const auto replace = [](const ZqValidatedUpdateFile& file) { return Rename(file.staged, file.target); };
    if (std::ranges::all_of(files, replace) && Remove(journal)) {
        RemoveBackups(entries);
        return true;
    }
    RollBackPendingUpdate(journal, rootPath);
    RemoveStagedUpdateFiles(files);
    return false;
}

bool RollBackPendingUpdate(const std::string& journal, const std::string& rootPath) {
    if (engine::fileSize(journal) < 0) return true;
    const auto entries = ReadJournal(journal, rootPath);
    if (!entries || entries->empty() || !std::ranges::all_of(*entries, Restore) || !Remove(journal)) return false;
    RemoveBackups(*entries);
    return true;
}

void RemoveStagedUpdateFiles(std::span<const ZqValidatedUpdateFile> files) {
    for (const auto& file : files) {
        Remove(file.staged);
        Remove(file.staged + ".part");
    }
}

bool CopyUpdateFile(const std::string& from, const std::string& to) {
    const engine::Bytes bytes = engine::readFile(from);
    return std::ssize(bytes) == engine::fileSize(from) && KFile::Save(to, engine::asText(bytes));
}
