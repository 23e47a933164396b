#pragma once

#include "game/ports/DialogPort.h"
#include "ui/common/GameWindow.h"
#include "ui/dialog/QuestIndex.h"

#include <map>

class RowList;

/// The quest log. On the left, categories unfold into quests; on the right stands what the client's quest script tells of the
/// one that was chosen, and a line may lead to a place.
class KuiTaskInfoVN : public GameWindow, public TaskWindow {
public:
    static KuiTaskInfoVN* create(OnClose onClose);
    bool init(OnClose onClose);

    void addmsgInfo(const EncodedText& encoded, int hasTarget, int key) override;
    void addmsgBtnInfo(const KTaskPathInfo& path) override;  ///< before or after the line with its key

private:
    void addDialogData();
    RowList* AddList(std::string_view name, engine::Rect place);
    void AddTaskIndex();
    void Unfold(int row);
    void removeitems();
    void selectedMainListItemEvent(int row);
    void selectedMsgListItemEvent(int row);

    std::vector<KTaskIndexNode> m_entries;
    std::map<int, KTaskPathInfo> m_paths;  ///< by key
    RowList* m_index = nullptr;            ///< a row's `number` is its entry; an unfolded one is marked
    RowList* m_details = nullptr;          ///< a row's `number` is the key of its path, or -1
};
