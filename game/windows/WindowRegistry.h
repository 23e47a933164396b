#pragma once

#include "core/item/ItemEnums.h"
#include "core/records/ObjRecords.h"
#include "engine/node/Node.h"
#include "game/ports/Window.h"

#include <initializer_list>
#include <vector>

class KgameWorldVN;
struct FoundryWindow;
struct WindowKind;

/// The windows of the game scene, at most one of each kind: which are open, what they lock meanwhile, and what they are told.
/// A window is open for as long as it is the scene's child, so neither it nor its locks can be left behind.
class WindowRegistry {
public:
    using Tag = WorldWindowTag;

    explicit WindowRegistry(KgameWorldVN& scene);
    void AddStandingWindows();  ///< the quick-use bar and the quest tracker

    // --- Opening ---
    /// Makes a window from the arguments and its close callback, and adds it as the table of kinds says, in place of an older
    /// one. Null: it could not be made; the older one is gone, and all else is as before.
    template <class Make, class... Args>
    engine::Node* Open(Tag tag, const Make& make, const Args&... args) {
        return OpenWith(tag, [&](OnClose onClose) { return make(args..., std::move(onClose)); });
    }
    void SetOpen(Tag, bool open);       ///< for a window that stays in the scene without counting as open
    void SetState(Tag, OpenUiState);    ///< for one that takes items only sometimes; whoever replaces it goes on so
    void AddMessageBox(engine::Node*);  ///< above the windows; there may be several

    // --- Asking ---
    bool IsOpen(Tag) const;
    engine::Node* Find(Tag) const;  ///< open or not; null when it is not in the scene
    /// A window by its face in game/ports/. When it is not there, one that does nothing.
    template <class Face>
    Face& Get(Tag tag = Face::kTag) const {
        static Face nobody;
        auto* const face = dynamic_cast<Face*>(Find(tag));
        return face ? *face : nobody;
    }
    bool CheckOpenUI(Tag) const;  ///< as `IsOpen`, but only of those that items and the assistant care about
    bool CanOpenUI() const;       ///< false while two large windows are open
    bool BlocksTaps() const;      ///< a window is open beside which a tap on the world does nothing
    OpenUiState State() const;    ///< of the newest open window that takes items

    // --- Closing. Only `PressClose` does what the window's own close button does ---
    void Remove(Tag);                             ///< open or not
    void Close(std::initializer_list<Tag> tags);  ///< those that are open
    void PressClose(Tag);
    void CloseOpenUI(Tag);       ///< if `CheckOpenUI` says that it is open
    void closeDialog(bool all);  ///< the modal ones; with `all` the party's preview and the assistant's settings too
    void CloseShopUI();          ///< those and the treasure shop, and puts off an invitation that is asked

    // --- Updaters.cpp: what the windows are told and asked. Without its window each does nothing ---
    void UpdateItem(const KUiObjAtRegion&, bool added);  ///< of the bag
    void UpdateItemDisplay(int item, int count);
    void UpdateStoreBox(const KUiObjAtRegion* changed = nullptr, bool added = true);  ///< null: all of it
    void UpdateGiveItem(const KUiObjAtRegion&, bool added);
    /// An item of the bag was locked or released. `shownAt` is its place in the give box or in the foundry's slots.
    void upItemDataUi(const KUiObjAtRegion& item, const KUiObjAtRegion* shownAt = nullptr, ITEM_POSITION = pos_none);

    void UpdateImmediaItem(int column, const KUiObjRef&);  ///< a missing quick-use bar is made instead
    void UpdateItemImmediacyBox();
    bool CheckImmediacyBox(ItemGenre, int detail, int particular) const;
    void ClearQuickUseBar();  ///< its items

    bool getPadCondition(int item, bool tell) const;  ///< whether the foundry or the crafting window takes it
    int getPadTargetSlot(int item, bool tell) const;  ///< of the foundry; -1: none
    void clearFoundryItemAction();
    void OnFoundryResult(int type, uint32_t value, int code);

    void upTaskdata(int valueId);
    void SyncAutoPlayWindow();                   ///< the assistant has started or stopped
    void setPadCanMove(int kind, bool canMove);  ///< kind 0: whether the open windows may be dragged

    void ReconcileWager();  ///< in each frame
    bool WagerBlocksWorld() const;

    // The minimap and the quick-use bar hear of their drags from the game scene.
    bool IsPieceDragged() const;
    void moveLayer(const engine::Touch&);  ///< for the quick-use bar alone
    void EndedLayer();

private:
    struct Entry {
        const WindowKind* kind = nullptr;
        engine::Weak<engine::Node> window;
        unsigned serial = 0;  ///< tells the close callback of this window from those of its forerunners
        bool open = false;
        unsigned openedAs = 0;  ///< rises with each opening
        OpenUiState state{};

        bool IsThere() const { return window && window->parent(); }
        bool IsOpen() const { return open && IsThere(); }
    };

    engine::Node* OpenWith(Tag, const std::function<engine::Node*(OnClose)>& make);
    const Entry* EntryOf(Tag) const;
    Entry* EntryOf(Tag);
    unsigned Locks() const;
    void ApplyLocks();
    FoundryWindow& Workshop() const;  ///< the foundry, else the crafting window

    KgameWorldVN& m_scene;
    std::vector<Entry> m_entries;  ///< one for each kind
    unsigned m_locks = 0;          ///< as the HUD was last told
    unsigned m_openings = 0;
};
