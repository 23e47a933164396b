#include "ui/dialog/QuestIndex.h"

#include "ui/common/ListFile.h"

std::vector<KTaskIndexNode> ReadQuestIndex() {
    constexpr size_t kLongestName = 127;
    KIniFile file;
    file.Load("\\Ui\\uitasklist_vn.ini");
    std::vector<KTaskIndexNode> entries;
    for (int index = 0; index < std::min(file.GetSectionCount(), kLongestList); index++) {
        const std::string section = std::to_string(index);
        entries.push_back({file.GetString(section, "Name").substr(0, kLongestName),
                           file.GetInteger(section, "TaskId", KTaskIndexNode::kCategory),
                           ListCount(file, section, "Count")});
    }
    return entries;
}
