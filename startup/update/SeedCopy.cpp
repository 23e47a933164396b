#include "startup/update/SeedCopy.h"

#include "base/file/KFile.h"
#include "engine/app/Alert.h"
#include "engine/io/Files.h"
#include "startup/update/UpdateWorkerState.h"

/// Reads the packaged folder itself: the search for packaged files looks into the data folder first.
static void CopyPackaged(const std::string& name, const std::string& target) {
    const auto source = engine::findIgnoringCase(engine::packagedFolder(), name);
    if (source.empty()) return engine::alert(name, "file is Noexist!");
    const auto bytes = engine::readFile(source);
    if (bytes.empty()) return engine::alert(source, "copy Error");
    if (bytes != engine::readFile(target)) KFile::Save(target, engine::asText(bytes));
}

void copyData(UpdateWorkerState& state, const std::string& name) {
    const auto target = state.rootPath + "data/" + name;
    if (name == "package.ini" || engine::fileSize(target) < 1) CopyPackaged(name, target);
    state.completedSteps++;
}
