#pragma once

#include "ui/common/GameWindow.h"
#include "ui/social/RelationLists.h"

#include <string>
#include <vector>

class RowList;

/// Shows one of the three relation lists. A touch on a name addresses the chat's input to it, and chooses it for deleting.
class KuiFriendListVN : public GameWindow {
public:
    static KuiFriendListVN* create(OnClose);
    bool init(OnClose);
    void update(engine::Seconds) override;

private:
    void AddButtons();
    void ShowPage(FriendListPage);
    void LoadPage();
    void AddCustomItem(const RelationInfo&);
    void Choose(int row);

    RowList* m_rows = nullptr;
    std::vector<engine::MenuItem*> m_pageButtons;  ///< by page; null without its picture
    FriendListPage m_page = FriendListPage::Friends;
    RelationLists::List m_shown;
    std::string m_chosen;  ///< it outlasts its row and its page
};
