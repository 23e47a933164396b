#pragma once

#include <span>
#include <string>

// Replaces a set of files by their checked successors: all of them or none, also when the program dies in between. The old
// files are copied aside, a journal names them, and as long as it exists the old state can be brought back. The update worker
// publishes a single file, so it only drops a journal that it finds.

struct ZqValidatedUpdateFile {
    std::string staged;  ///< the checked new file
    std::string target;  ///< the file in use
};

/// False: nothing has changed, and the staged files are gone if their publication had begun.
bool PublishValidatedFiles(std::span<const ZqValidatedUpdateFile> files, const std::string& journal,
                           const std::string& rootPath);

/// Brings back the files that a journal names and removes it. True also without a journal. False: it is damaged, names files
/// outside the data folder, or a file cannot be restored; it then stays.
bool RollBackPendingUpdate(const std::string& journal, const std::string& rootPath);

void RemoveStagedUpdateFiles(std::span<const ZqValidatedUpdateFile> files);
bool CopyUpdateFile(const std::string& from, const std::string& to);  ///< `to` is never left half written
