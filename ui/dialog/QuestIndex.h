#pragma once

#include <string>
#include <vector>

/// A category of the quest log, or a quest.
struct KTaskIndexNode {
    static constexpr int kCategory = -1;

    std::string name;
    int taskId = kCategory;
    int count = 0;  ///< of a category: so many of the entries behind it are its quests
};

/// The entries of the quest log's list file, in its order; none without it.
std::vector<KTaskIndexNode> ReadQuestIndex();
