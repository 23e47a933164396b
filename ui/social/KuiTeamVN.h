#pragma once

#include "core/records/PlayerRecords.h"
#include "game/ports/SocialPort.h"
#include "ui/common/GameWindow.h"

#include <vector>

class RowList;
namespace engine {
class CheckBox;
class Label;
}  // namespace engine

/// The party's members beside the players nearby, and the buttons that ask the server for changes.
class KuiTeamVN : public GameWindow, public TeamWindow, public MovableWindow {
public:
    static KuiTeamVN* create(OnClose);
    bool init(OnClose);

    void UpdateData(const KUiPlayerTeam*) override;
    void setCanMove(bool can) override { SetDraggable(can); }

private:
    void addDialogData();
    RowList* AddList(std::string_view name, float left);
    void AddButtons();

    void OnRefresh();
    void ChooseMember(uint32_t id);
    void ChooseNearby(int row);

    void Invite();
    void Kick();
    void Appoint();
    void Leave();

    engine::Label* m_leadership = nullptr;
    engine::CheckBox* m_box = nullptr;  ///< null, and so are the lists, without its pictures
    RowList *m_memberList = nullptr, *m_nearbyList = nullptr;

    std::vector<KUiPlayerItem> m_members, m_nearby;
    uint32_t m_chosenMember = 0;  ///< 0: none
    int m_chosenNearby = -1;      ///< a row, whoever stands in it by now
};
