#pragma once

#include "core/records/TongRecords.h"
#include "ui/social/TongMemberSort.h"

#include <chrono>
#include <functional>
#include <optional>
#include <span>
#include <vector>

class CaptionLabel;
class RowList;

namespace engine {
class Node;
}

/// The members of the shown guild under the title of their order. The server sends them page by page; a pull past the end of
/// the list asks for the next, or again for one that does not come. Of another guild there is only the first page, and no member
/// can be selected.
class TongMemberList {
public:
    void AddTo(engine::Node& frame, std::function<void()> onSelection);  ///< which also hears when it is lost

    void SetGuild(uint32_t nameId, bool isOwn);  ///< asks for nothing
    void Reload();                               ///< empties the list and asks for the first page
    void Clear();

    // These two reload.
    void SortBy(TongMemberSort);
    void ToggleOnlineFilter();
    void ResetOrder();  ///< all members, by level

    /// `kind`: the figure of all rows, in the older lists by figure; else Member.
    void ShowPage(int first, std::span<const KTongMemberItem> rows, TongFigure kind, int sortType);

    const KTongMemberItem* Selected() const;  ///< until the list changes; null: none

private:
    void ShowOrder();
    void AskFor(int page);
    void AskForMore();
    void AddRow(const KTongMemberItem&);
    void Select(int row);

    RowList* m_list = nullptr;
    CaptionLabel* m_title = nullptr;
    std::function<void()> m_onSelection;

    uint32_t m_guildId = 0;
    bool m_isOwnGuild = true;
    TongMemberSort m_sort = TongMemberSort::Level;
    bool m_onlineOnly = false;
    /// None after the last page, and while one is under way: the core keeps the figures of one page only.
    std::optional<int> m_nextPage;
    struct Question {
        int page;
        std::chrono::steady_clock::time_point asked;
    };
    std::optional<Question> m_question;      ///< until it is answered
    std::vector<KTongMemberItem> m_members;  ///< by row
};

std::string GetSearchType(int sortType);  ///< the title of an order, or of the online filter
