#include "base/data/KIniFile.h"
#include "base/file/Path.h"
#include "tests/core/player/PlayerTest.h"

class ItemShortcuts : public PlayerTest {
protected:
    using Slots = std::array<uint32_t, KPlayer::kItemShortcuts>;
    static constexpr char kPath[] = "/character_settings/ann_shortcuts.ini";

    struct Scene : RecordingGameWorld {
        int refreshes = 0;
        void UpdateItemImmediacyBox() override { refreshes++; }
    };
    Scene& scene = rig.Plug<Scene>(g_pGameWorld);
};

TEST_F(ItemShortcuts, PinsOutliveTheGame) {
    KItem potion;
    potion.m_Name = "potion";
    const int item = Give(potion, {pos_equiproom});
    player.LoadItemShortcutProfile(kPath, "Ánh");
    scene.refreshes = 0;
    for (const int slot : {0, 4, 8, 9, -1}) player.ApplyCreateItemRef(item, slot);
    player.ApplyRemoveItemRef(4);
    EXPECT_EQ(scene.refreshes, 4);

    player.ClearItemShortcutProfile();
    player.ApplyCreateItemRef(item, 1);  // for no character: it is written nowhere
    player.LoadItemShortcutProfile(kPath, "Ánh");
    const uint32_t id = g_FileName2Id("potion");
    EXPECT_EQ(player.m_ItemShortcuts, (Slots{id, 0, 0, 0, 0, 0, 0, 0, id}));
    KIniFile file;
    file.Load(kPath);
    EXPECT_EQ(file.GetString("Character", "NameUtf8"), "Ánh");
}

TEST_F(ItemShortcuts, OnlyPlainNumbersAreRead) {
    rig.folder.AddLoose(kPath,
                        "[Shortcuts]\nSlot1=4294967295\nSlot2=4294967296\nSlot3=12a\nSlot4=-1\nSlot5=+5\nSlot6="
                        "000000000000042\nSlot7=\n");
    player.LoadItemShortcutProfile(kPath, "Ann");
    EXPECT_EQ(player.m_ItemShortcuts, (Slots{4294967295, 0, 0, 0, 0, 42}));
}

TEST_F(ItemShortcuts, LargeItemsMustBeOfQuickUse) {
    const struct {
        int genre, width, quickUse;
        bool pinned;
    } rows[] = {{0, 1, 0, true}, {0, 2, 1, false}, {3, 2, 1, false}, {5, 2, 0, true},
                {1, 2, 1, true}, {4, 2, 0, false}, {8, 1, 1, false}};
    for (const auto& row : rows) {
        Item[1].m_Genre = static_cast<ItemGenre>(row.genre);
        Item[1].m_Width = row.width;
        Item[1].m_Height = 1;
        Item[1].m_QuickUse = row.quickUse;
        EXPECT_EQ(KPlayer::CanBindItemRef(1), row.pinned) << &row - rows;
    }
    EXPECT_FALSE(KPlayer::CanBindItemRef(0) || KPlayer::CanBindItemRef(kMaxItem));
}
