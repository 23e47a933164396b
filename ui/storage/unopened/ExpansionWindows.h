// Nothing calls these yet.

#pragma once

#include "ui/storage/unopened/OlderStore.h"

/// The older window of the storage's three expansions, one at a time, as a list.
class KuiItemKuo : public OlderStore {
public:
    static constexpr std::string_view kFrame = "\\Spr\\Ui3\\增加储物箱\\储藏箱增加.spr";

    static KuiItemKuo* create(OnClose);
    bool init(Form, OnClose);

    void UpdateItem(const KUiObjAtRegion* /*null: all*/, bool added, ItemContainerKind expansion);

private:
    bool IsUsable() const override;  ///< one expansion that is owned makes all of them so
};

/// The same as a grid.
class KuiItemKuo_old : public KuiItemKuo {
public:
    static KuiItemKuo_old* create(OnClose);
};
