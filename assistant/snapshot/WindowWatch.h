#pragma once

#include "assistant/snapshot/KAutoSnapshot.h"
#include "assistant/snapshot/Watched.h"

class EventQueue;

/// The shop, the storage box and the dialog: what is open, and events when that changes.
class WindowWatch {
public:
    void Update(KAutoSnapshot&, EventQueue&);  ///< fills `ui` and `dialog_options`

private:
    struct Shop {
        AutoSnapshotUi::ShopKind kind;
        int id;
        bool operator==(const Shop&) const = default;
    };
    struct Dialog {
        AutoSnapshotUi::DialogKind kind;
        uint32_t revision;
        int options;
        bool operator==(const Dialog&) const = default;
    };

    Watched<Shop> m_shop;
    Watched<bool> m_storage;
    Watched<Dialog> m_dialog;
};
