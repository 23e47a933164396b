#pragma once

#include "base/data/KIniFile.h"
#include "base/dataChecksum.h"
#include "engine/node/Layer.h"
#include "engine/node/Sprite.h"
#include "engine/widget/Button.h"
#include "ui/common/RowList.h"

#include <cstdint>
#include <optional>
#include <string>

/// One line of the list: a region, or a server that an open region lists below itself.
struct ServerListEntry : engine::Button {
    int region = 0;   ///< counted from 1
    int server = -1;  ///< counted from 0 over all servers of the region; -1: this is the region itself
    bool expanded = false;
};

/// Lists regions and their servers, and connects the login gateway of the server that the player taps.
class KuiSelserverVN : public engine::Layer {
public:
    static KuiSelserverVN* create() { return engine::make<KuiSelserverVN>(); }
    bool init();
    void update(engine::Seconds) override;

private:
    /// A server that was tapped, while its gateway is called.
    struct Attempt {
        int region, server;
        dataChecksum::HostAndPort gateway;
    };

    engine::Sprite* AddBox();
    void AddRegions(engine::Node* box);
    ServerListEntry* CreateEntry(int region, int server, engine::Size size) const;

    void selectedMsgListItemEvent(int row);
    void Expand(ServerListEntry& region);
    void removeitems();

    void selServerCallBack(int region, int server);
    void ShowLogin(const Attempt& attempt);
    void mianCancelCallback();

    KIniFile m_regions;  ///< regions and their servers, both counted from 0
    engine::Ref<RowList> m_list;
    engine::Node* m_cancel = nullptr;  ///< above the notice: an attempt can be given up
    std::optional<Attempt> m_attempt;
};
