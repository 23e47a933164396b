// Nothing calls these yet.

#pragma once

#include "game/ports/StoragePort.h"
#include "ui/storage/unopened/OlderStore.h"

namespace engine {
class Label;
}

/// The older storage: the box as a grid, and its money. The expansions are a window of their own, in place of the bag.
class KuistoreBox_old : public OlderStore, public StoreBoxWindow {
public:
    static KuistoreBox_old* create(OnClose);
    bool init(OnClose);

    void UpdateItem(const KUiObjAtRegion* item, bool added) override { ShowChange(item, added); }
    void UpdateExItem(const KUiObjAtRegion&, bool added, ItemContainerKind expansion) override;
    void update(engine::Seconds) override;

private:
    void Refuse(Refusal) override;
    void openboxCallBackFunc();

    engine::Label* m_money = nullptr;
};
