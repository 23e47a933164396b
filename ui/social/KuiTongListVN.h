#pragma once

#include "game/ports/SocialPort.h"
#include "ui/common/GameWindow.h"

/// The guilds that the server lists, at most ten, beside the guild window. A tap on one closes the list.
class KuiTongListVN : public GameWindow, public TongListWindow {
public:
    using OnPick = std::function<void(const std::string& guildName)>;

    static KuiTongListVN* create(OnPick);  ///< asks the server for them
    bool init(OnPick);

    void UpdateMemberList(std::span<const KTongMemberItem> guilds) override;

    void onEnter() override;
    void onExit() override;

private:
    OnPick m_onPick;
    engine::Menu* m_rows = nullptr;
};
