// A guild is founded, and a large one is run from its window.

#include "base/file/Path.h"
#include "core/world/KNpcSet.h"
#include "engine/widget/Menu.h"
#include "game/KgameWorldVN.h"
#include "game/chat/PendingRequests.h"
#include "sample/server/game/Guilds.h"
#include "sample/server/game/Items.h"
#include "tests/flow/PlayRoad.h"
#include "ui/common/RowList.h"

#include <set>

using namespace sample::MapId;
using practice::Rank;
using practice::Realm;

namespace {

// Works the guild window through the names of its widgets, and looks into the server's books with
// Booked, so that a test can compare what is shown with what is stored.
class GuildRoad : public PlayRoad {
protected:
    enum Wish { kFound, kAsMember, kAsDirector, kAsMaster };  // the elder's answers

    static KPlayerTong& Tong() { return ClientPlayer().m_Tong; }

    // The pause after a tap gives the window time to open or change before the next name is looked
    // up.
    void Press(std::initializer_list<const char*> buttons) {
        for (const char* const button : buttons) {
            Tap(button);
            Pass(0.4s);
        }
    }
    // Taps answer_3 and then the answer numbered by the wish, so kAsDirector becomes answer_2. The
    // order of the enumerators must therefore follow the elder's list.
    void AskElder(Wish wish) {
        PutAt(Village, "elder");
        Press({"talk"});
        for (const int answer : {3, int(wish)}) {
            const std::string name = "answer_" + std::to_string(answer);
            // A failure here leaves AskElder alone; the test that called it goes on.
            ASSERT_TRUE(Reaches(name));
            Tap(stage.find(name)->worldBounds().center());
            Pass(0.4s);
        }
    }
    /// Opens a dialog, types into its field or taps its choice, and confirms.
    void Use(const char* button, const char* control = nullptr, const char* text = nullptr) {
        Press({button});
        if (text)
            Type(control, text);
        else if (control)
            Press({control});
        SavePicture(std::string("guild-") + button);
        // Dialogs name their button in one of two ways, and whichever is on the stage is taken.
        Press({stage.find("confirm") ? "confirm" : "btn_confirm_small"});
    }
    bool MayPress(std::string_view button) const {
        // The button must be on the stage, since the result of find is dereferenced; a node that
        // is no MenuItem makes the cast throw.
        return dynamic_cast<engine::MenuItem&>(*stage.find(button)).isEnabled();
    }

    RowList& List() const { return dynamic_cast<RowList&>(*stage.find("members")); }
    std::string Cell(int row, std::string_view column) const { return List().row(row)->child(column)->shownText(); }
    /// The first of that post. Answers his name.
    std::string Select(std::string_view post) {
        // The search stops at the last row, so when no post matches, the last member is selected
        // and his name answered. The list must have a row.
        int row = 0;
        while (row < List().count() - 1 && !Cell(row, "post").starts_with(post)) row++;
        Tap(List().row(row)->worldBounds().center());
        return Cell(row, "name");
    }
    std::set<std::string> PageThrough() {
        // Four pulls at the lower end let the list fetch its further pages. The dragging starts
        // from the list's middle, and the pause leaves time for the answer.
        for (int pull = 0; pull < 4; pull++) {
            List().jumpToBottom();
            const engine::Vec2 middle = List().worldBounds().center();
            stage.drag(middle, middle + engine::Vec2{0, 60});
            Pass(0.8s);
        }
        std::set<std::string> names;
        // insert answers false for a name that is there already, so a page fetched twice fails
        // here instead of vanishing in the set.
        for (int row = 0; row < List().count(); row++) EXPECT_TRUE(names.insert(Cell(row, "name")).second);
        return names;
    }

    /// A copy from the server's books, by the name as it is shown; his id is 0 when he is no member.
    practice::GuildMember Booked(const std::string& shownName) {
        practice::GuildMember found;
        // The member is copied inside the call, so that no pointer into the realm gets out of it.
        // The guild must exist, for FindGuild's answer is dereferenced at once.
        server.Do([&](Realm& realm) {
            for (const auto& member : FindGuild(realm, g_FileName2Id(Tcvn3("Vân Khê Hội")))->members)
                if (practice::NameInUtf8(member->name) == shownName) found = *member;
        });
        return found;
    }
};

}  // namespace

INSTANTIATE_TEST_SUITE_P(As, GuildRoad, testing::Values(0, 1), PlayRoad::SexName);

TEST_P(GuildRoad, FoundsAGuildThatTakesAnApplicantAndStaysItsMaster) {
    AskElder(kFound);
    SavePicture("guild-sheet-empty");
    Type("guild_name", "Long Môn Hội");
    Press({"bt_cam2"});
    SavePicture("guild-sheet");
    Press({"confirm"});
    // Three words were typed, two are expected in the name, and the titles checked further down
    // are built on those two.
    ASSERT_EQ(Tong().GetTongName(), Tcvn3("Long Môn"));

    for (const auto& [answer, line] : {std::pair{"refuse", ""}, {"agree", "Long Môn Đệ tử"}}) {
        const std::string visitor = server.Visit(character);
        Pass(0.4s);
        // A visitor can bring other requests too. They are dropped, so that the message button
        // opens his application to the guild.
        g_GameWorld->requests().DropIf(
            [](const NotifyMessage& each) { return each.kind != NotifyMessageKind::TongApply; });
        Press({"message", answer});
        EXPECT_EQ(Npc[NpcSet.SearchName(visitor)].m_szTongDisplay, Tcvn3(line));
    }

    // The master's post has to outlast a change of clothes and, below, a change of map.
    server.Do(character,
              [](Realm& realm, practice::Player& player) { Dress(realm, player, sample::ItemId::MageArmor); });
    Pass(0.4s);
    EXPECT_EQ(Tong().m_nFigure, TongFigure::Master);
    PutAt(Field, "arrival");
    Pass(1s);
    EXPECT_EQ(Own().m_szTongDisplay, Tcvn3("Long Môn Bang chủ"));
    Press({"battle"});
    // The master and the visitor who was accepted; the refused one must not be listed.
    EXPECT_EQ(List().count(), 2);
    EXPECT_TRUE(MayPress("renboy"));
    EXPECT_EQ(stage.textOf("guild_master"), kName);
    Press({"close_guild"});
}

TEST_P(GuildRoad, RunsALargeGuildAndLeavesIt) {
    // Enough for the 4000 paid into the guild further down.
    server.Do(character, [](Realm&, practice::Player& player) { GiveMoney(player, 9000); });
    AskElder(kAsMaster);
    Press({"battle"});
    Select("Trưởng lão");
    SavePicture("guild");
    EXPECT_EQ(PageThrough().size(), 61u);
    Press({"onoff"});
    // The switch takes 20 names out of the 61.
    EXPECT_EQ(PageThrough().size(), 41u);
    Press({"btnrefresh"});
    Use("search", "position");
    EXPECT_EQ(Cell(0, "name"), kName);

    // Each change makes the window ask anew.
    Use("switchside", "cam_balance");
    EXPECT_TRUE(stage.textOf("guild_camp").starts_with("Trung lập"));
    Use("diary", "new_announcement",
        "Mai <c=red>xuất quân<c> đến Mỏ Hoang, ai vắng mặt phải báo trước với trưởng lão.");
    // The colour marks that were typed must not appear in the text shown.
    EXPECT_TRUE(stage.textOf("announcement").starts_with("Mai  xuất quân"));
    Use("savemoney", "input", "4000");
    // The sum includes the deposit: 1250000 + 4000.
    EXPECT_EQ(stage.textOf("guild_credit"), "1254000");
    // One title for the men and one for the women; the player gets the one for his own sex at the
    // end, when he is a plain member.
    Use("renboy", "new_title", "Hảo hán");
    Use("rengirl", "new_title", "Nữ hiệp");

    // The name is kept, because the books are searched by it after every change.
    const std::string officer = Select("Đội trưởng");
    Use("renmy", "new_title", "Hộ pháp");
    EXPECT_EQ(Booked(officer).ownTitle, Tcvn3("Hộ pháp "));
    // The list has been loaded anew, so the officer is selected again. This relies on his still
    // being the first of his post.
    Select("Đội trưởng");
    Press({"giverole", "Label_Kick", "Guild_Diary"});
    SavePicture("guild-rights");
    Press({"close"});
    // Two rights were tapped, and the books must hold these two and no other.
    EXPECT_EQ(Booked(officer).rights, (std::set<uint32_t>{1901, 1903}));
    Select("Đội trưởng");
    Use("appoint", "elder");
    EXPECT_EQ(Booked(officer).rank, Rank::Director);
    const std::string kicked = Select("Đệ tử");
    Use("kick");
    // Booked finds nobody by that name any more and answers its empty member.
    EXPECT_EQ(Booked(kicked).id, 0u);
    // One fewer than the 61 paged through above.
    EXPECT_EQ(stage.textOf("guild_members"), "60");

    Press({"btnentermap", "btntonglist"});
    SavePicture("guild-list");
    Press({"guild_1", "decwar"});
    SavePicture("guild-other");
    EXPECT_EQ(List().count(), 6);
    EXPECT_TRUE(Tong().IsClaimWarEnemy(g_FileName2Id(Tcvn3("Hắc Phong Trại"))));
    // Back to the player's own guild, for the list now shows the members of the other one.
    Press({"btntonglist", "guild_0"});

    const std::string heir = Select("Trưởng lão");
    Use("master");
    EXPECT_EQ(stage.textOf("guild_master"), heir);
    EXPECT_EQ(Tong().m_nFigure, TongFigure::Director);
    // Both buttons must be off, since either one being on makes the expression true.
    EXPECT_FALSE(MayPress("diary") || MayPress("betray"));
    const std::string spared = Select("Đệ tử");
    // The buttons are closed to him now, so the requests are sent past the window. Both calls
    // succeed on the client, yet the member must stay in the books and the camp must stay 3
    // instead of becoming 2.
    EXPECT_TRUE(Tong().ApplyKick(TongFigure::Member, 0, Booked(spared).name) && Tong().SetTongCamp(2));
    Pass(0.4s);
    EXPECT_TRUE(Booked(spared).id != 0 && Tong().m_nCamp == 3) << "the server, too, knows that he has no rights";

    Press({"close_guild"});
    // As a director he could not press betray, so he becomes a plain member before he leaves.
    AskElder(kAsMember);
    EXPECT_EQ(Tong().m_szTitle, Tcvn3(IsWoman() ? "Nữ hiệp " : "Hảo hán "));
    Press({"battle", "betray"});
    // None of the three may hold: he is in no guild, can pay nothing in and sees no members.
    EXPECT_FALSE(Tong().m_bInTong || MayPress("savemoney") || List().count() > 0);
    EXPECT_EQ(std::pair(Own().m_cCamp, Own().m_cCurrentCamp), std::pair(NpcCamp::Novice, NpcCamp::Novice));
    EXPECT_EQ(stage.textOf("guild_members"), "");
    Press({"close_guild"});
    PutAt(Field, "arrival");  // where a tap meets nobody
}
