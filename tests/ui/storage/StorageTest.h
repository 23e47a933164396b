#pragma once

#include "game/ports/StoragePort.h"
#include "game/windows/WindowRegistry.h"
#include "sample/server/GameMessages.h"
#include "tests/ui/item/ItemWindowTest.h"
#include "ui/common/Captions.h"
#include "widgets/MessageBox.h"

/// The game scene with the windows of items and storage. Their pictures are plain, and a test adds those that it needs.
struct StorageTest : ItemWindowTest {
    StorageTest() {
        FillStoragePort();
        AddPicture(rig.folder, "ui/interaction/button_a_0.png", 60, 40);
    }
    ~StorageTest() override { g_StorageWindows = {}; }

    void AddSprite(const std::string& name, int width, int height, int frames = 2) {
        const TestSprite sprite{.width = width, .height = height, .frames = frames};
        rig.folder.AddLoose(g_StrLower(Gbk(name + ".spr")), sprite.Bytes());
    }
    void TellStorage(uint16_t flags, practice::MessageKind kind = practice::GameAnswer::StoreBoxState) {
        rig.Receive(practice::Message(kind).Put(1, flags));
        rig.Frames(2);
    }

    engine::Node& Window(WorldWindowTag tag) const { return *world.windows().Find(tag); }
    /// The item's picture in that window; null when it is not shown there.
    static engine::Node* PictureIn(engine::Node& node, int item) {
        const std::string key = "item_" + std::to_string(Item[item].m_ID);
        if (node.name() == key || (node.name().starts_with(key + "_") && !node.name().ends_with("_color")))
            return &node;
        for (engine::Node* const child : node.children())
            if (engine::Node* const found = PictureIn(*child, item)) return found;
        return nullptr;
    }
    void TapItem(engine::Node& window, int item) { Tap(PictureIn(window, item)->worldBounds().center()); }

    /// The text of the message box, which goes. Empty without one.
    std::string TakeBox() {
        for (engine::Node* const box : stage.findAll(KuiWarnInfo::kTag)) {
            if (!dynamic_cast<KuiWarnInfo*>(box)) continue;
            box->remove();
            return box->shownText();
        }
        return {};
    }
};
