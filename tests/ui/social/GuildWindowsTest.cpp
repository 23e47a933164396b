/*
 * Plays the guild window and its dialogs through a whole game rig: a test puts the player into a
 * guild, opens the window by the game's own callback, feeds it answers through its Update methods
 * and taps nodes by name. Results are read from the shown texts and from the recorded network
 * messages. Reading those messages empties the record, so tests first discard what the opening
 * asked for and then see just their own requests. Which figure may press which button is checked
 * apart, as a plain table without a scene.
 */
#include "base/common/KStrBase.h"
#include "base/file/Path.h"
#include "base/text/Literals.h"
#include "base/text/PlayerName.h"
#include "core/player/KPlayer.h"
#include "engine/widget/EditBox.h"
#include "engine/widget/Switch.h"
#include "game/windows/Openers.h"
#include "game/windows/WindowRegistry.h"
#include "tests/game/GameRig.h"
#include "tests/ui/common/StripedSprite.h"
#include "ui/WindowPorts.h"
#include "ui/common/Buttons.h"
#include "ui/common/RowList.h"
#include "ui/social/KuiTongInfoVN.h"
#include "ui/social/TongAnnouncement.h"
#include "ui/social/TongMemberDialogs.h"
#include "ui/social/unopened/KuiTongDelegateVN.h"
#include "widgets/MessageBox.h"

#include <gtest/gtest.h>

using namespace engine;
using enum TongFigure;
using practice::Get;
using practice::GetText;

namespace {

using Lines = std::vector<std::string>;
constexpr uint32_t kOwnId = 77;

TongRightFlags Rights(std::initializer_list<TongRight> given) {
    TongRightFlags rights;
    for (const TongRight right : given) rights[right] = true;
    return rights;
}

TEST(GuildButtons, WhoMayPressWhat) {
    using enum TongRight;
    // In the order of the buttons: hand over, kick, appoint, titles of men, women and one; camp, war, deposit; leave, rights,
    // announcement, sort, filter.
    constexpr std::string_view kLetters = "HKAMWTC-X--D-LRNSF";
    const TongRightFlags none, all = Rights({Diary, Kick, SwitchSide, MoneyCredit, ChangeName, AppointDismiss});
    // A selectedId of 0 is a member whose id is unknown: a master facing a director then loses T
    // and R but keeps H, K and A. A master needs no rights at all, and a plain member gains
    // nothing from having them.
    const struct {
        TongFigure figure;
        TongRightFlags rights;
        TongFigure selected;
        std::string_view allowed;
        uint32_t selectedId = 5;
        bool ownGuild = true;
    } rows[] = {
        {None, all, Member, ""},
        {Member, none, None, "DLSF"},
        {Member, all, Member, "DLSF"},
        {Manager, none, Member, "DLSF"},
        {Manager, all, None, "CDLNSF"},
        {Manager, all, Member, "KACDLNSF"},
        {Manager, all, Manager, "CDLNSF"},
        {Director, none, Manager, "DSF"},
        {Director, Rights({Diary}), Manager, "DNSF"},
        {Director, Rights({SwitchSide}), Manager, "CDSF"},
        {Director, Rights({Kick}), Manager, "KDSF"},
        {Director, Rights({AppointDismiss}), Member, "ADSF"},
        {Director, Rights({ChangeName}), Manager, "TDSF"},
        {Director, Rights({ChangeName}), Member, "DSF"},
        {Director, Rights({ChangeName}), Manager, "DSF", 0},
        {Director, all, Director, "CDNSF"},
        {Director, all, Master, "CDNSF"},
        {Master, none, None, "MWCDNSF"},
        {Master, none, Member, "HKAMWCDNSF"},
        {Master, none, Manager, "HKAMWTCDRNSF"},
        {Master, none, Director, "HKAMWTCDRNSF"},
        {Master, none, Director, "HKAMWCDNSF", 0},
        {Master, none, Master, "MWTCDNSF"},
        {Master, none, Member, "X", 5, false},
        {Director, all, Member, "", 5, false},
    };
    for (const auto& row : rows) {
        const KTongMemberItem member{.memberId = row.selectedId, .figure = row.selected};
        const TongStanding standing{row.figure, row.rights, row.ownGuild, row.selected == None ? nullptr : &member};
        std::string allowed;
        // Letters are gathered by rising index, so the expected strings keep the order of
        // kLetters: K (1) before D (11). A button marked '-' would add a dash, which no row
        // expects.
        for (int index = 0; index < kTongFunctions; index++)
            if (MayPress(TongFunction{index}, standing)) allowed += kLetters[index];
        EXPECT_EQ(allowed, row.allowed) << "row " << &row - rows;
    }
}

struct GuildWindows : testing::Test {
    // The members below are built before this body runs, so the world already exists here; the
    // pictures only have to be there before a window opens. Frames that a single test needs are
    // added in that test.
    GuildWindows() {
        FillSocialPort();
        AddSprites("tong/", {"bg"}, 756, 550);
        AddSprites("tong/", {"btnentermap", "btnrefresh", "btntonglist"}, 120, 28);
        AddSprites("tong/button/",
                   {"kick", "appoint", "renboy", "switchside", "savemoney", "giverole", "diary", "onoff"}, 120, 28);
        AddSprites("common/", {"btn_confirm_2", "btn_cancel_2", "btn_close_4_1"}, 62, 22);
        AddSprites("common/", {"switch"}, 44, 22);
        AddSprites("task/", {"btn_confirm_small", "btn_cancel_small"}, 48, 22);
        AddSprites("tong/", {"tongposition/chucvu", "tongpower/powerbox", "tongchangetitle/changetitlebox"}, 400, 200);
        AddSprites("tong/tongposition/", {"elder", "captain", "student"}, 70, 24);
    }
    ~GuildWindows() override { g_SocialWindows = {}; }

    void AddSprites(const std::string& folder, const Lines& names, int width, int height) {
        const std::string sprite = TestSprite{.width = width, .height = height, .frames = 4}.Bytes();
        for (const std::string& name : names) rig.folder.AddLoose("ui/" + folder + name + ".spr", sprite);
    }
    // The callback toggles: with the window open it closes it, as the last test does. So call this
    // only while it is closed.
    KuiTongInfoVN& Open() {
        world.openers().mFactionCallback();
        return dynamic_cast<KuiTongInfoVN&>(*world.windows().Find(WorldWindowTag::TongInfo));
    }
    KuiTongInfoVN& OpenAs(TongFigure figure) {
        tong.Join("Foxes", figure, 2, {}, "Cy");
        tong.m_dwMemberId = kOwnId;
        tong.m_nMemberCount = 12;
        return Open();
    }
    void Tap(const test::Target& target) {
        stage.tap(target);
        stage.step(16ms, 2);
    }
    void Enter(std::string_view field, std::string_view text, const std::string& button = "confirm") {
        stage.setEdit(field, text);
        stage.step();
        Tap(button);
    }
    bool TakeBox() {
        const auto boxes = stage.findAll(KuiWarnInfo::kTag);
        for (Node* const box : boxes) box->remove();
        return !boxes.empty();
    }
    // Shown texts end in spaces, which are dropped here. For a blank text npos + 1 wraps to 0 and
    // gives an empty string.
    std::string Text(std::string_view name) const {
        const std::string text = stage.textOf(name);
        return text.substr(0, text.find_last_not_of(' ') + 1);
    }
    RowList& List() const { return dynamic_cast<RowList&>(*stage.find("members")); }
    void Select(int row) {
        stage.step();
        Tap(List().row(row)->worldBounds().center());
    }
    void Pull() {
        List().jumpToBottom();
        stage.wheel(List().worldBounds().center(), 1);
        stage.step(100ms, 3);
    }
    // Names are equal, so rows are told apart by id, counted from 5 + first. Page(24, Member, 25)
    // gives ids 30 to 53, clear of kOwnId.
    static std::vector<KTongMemberItem> Page(size_t count, TongFigure figure = Member, int first = 0) {
        std::vector<KTongMemberItem> page(count, {.name = "Bo", .figure = figure, .online = 1});
        for (KTongMemberItem& row : page) row.memberId = 5 + first++;
        return page;
    }

    /// The guild requests since the last call, as "id/kind", and with the page that they ask for.
    Lines Asked() {
        Lines asked;
        for (const auto& message : std::exchange(rig.wire, {})) {
            // Byte 0 is the protocol and byte 3 the kind; other traffic of the running world is
            // skipped and does not touch last.
            if (message[0] != 165 && message[0] != 253) continue;
            asked.push_back(std::to_string(message[0]) + "/" + std::to_string(message[3]));
            if (asked.back() == "165/13") asked.back() = "page " + std::to_string(Get<uint16_t>(message, 11));
            last = message;
        }
        return asked;
    }

    // The order matters: stage, world and tong are references into what the rig has set up, so the
    // rig is built first and destroyed last.
    GameRig rig;
    test::Stage& stage = rig.stage;
    KgameWorldVN& world = rig.Play({.money = 1000});
    KPlayerTong& tong = ClientPlayer().m_Tong;
    CoreRig::Bytes last;
};

}  // namespace

TEST_F(GuildWindows, ShowsWhatIsKnownAtOnceAndAsksForTheRest) {
    Open();
    EXPECT_EQ(Asked(), Lines{});
    EXPECT_FALSE(stage.find("kick"));
    EXPECT_EQ(Text("guild_members"), "");
    Tap("close_guild");

    KuiTongInfoVN& window = OpenAs(Member);
    EXPECT_EQ(Asked(), (Lines{"165/1", "165/3", "165/18", "165/12", "page 0"}));
    EXPECT_EQ((Lines{Text("guild_title"), Text("guild_camp"), Text("guild_members"), Text("recruitment")}),
              (Lines{"Foxes", "Tà phái", "12", "Tuyen thanh vien: Khong ro"}));

    window.UpdateInfo({.name = "Foxes", .recruiting = true, .recruitingKnown = true});
    // The name may come in wire bytes or as UTF-8 and must read the same. These updates leave
    // recruitingKnown unset, so the state learned just before has to survive them.
    for (const std::string& master : {PlayerNameToWire("Lê An"), std::string("Lê An")}) {
        window.UpdateInfo({.name = "Foxes", .masterName = master, .levelByte = 4, .memberCount = 9, .managerCount = 2});
        EXPECT_EQ((Lines{Text("guild_master"), Text("guild_level"), Text("guild_members"), Text("recruitment")}),
                  (Lines{"Lê An", "4", "12", "Tuyen thanh vien: Bat"}));
    }

    // The first step takes up the last update; the second has nothing new and must lay out no
    // text.
    stage.step();
    stage.step();
    EXPECT_EQ(stage.counters().textsLaidOut, 0);
}

TEST_F(GuildWindows, AsksForOnePageAtATimeAndListsNobodyTwice) {
    KuiTongInfoVN& window = OpenAs(Master);
    // A page holds 25 rows, so the 26th is dropped, and the same page again replaces rows instead
    // of adding them.
    for (int refresh = 0; refresh < 2; refresh++) window.UpdateMemberList(0, Page(26), Member, window.kUnsorted);
    EXPECT_EQ(List().count(), 25);
    Asked();
    Pull();
    Pull();
    EXPECT_EQ(Asked(), Lines{"page 1"});
    stage.step(3s);
    Pull();
    EXPECT_EQ(Asked(), Lines{"page 1"}) << "the server has not answered";
    // The 24 rows start at 25 and count once although they come twice: 25 + 24 = 49. A page short
    // of 25 is the last one, so the next pull asks for nothing.
    for (int answer = 0; answer < 2; answer++)
        window.UpdateMemberList(25, Page(24, Member, 25), Member, window.kUnsorted);
    stage.step(3s);
    Pull();
    EXPECT_EQ(Asked(), Lines{});
    EXPECT_EQ(List().count(), 49);

    // The lists by figure all begin at row 0.
    const std::string almostLongest(30, 'W');
    // These three rows take the place of the 49. They have no ids, so the last letter keeps their
    // names apart. Row 1 is the Manager, whose value is 7 * 1.
    for (const TongFigure figure : {Director, Manager, Member})
        window.UpdateMemberList(
            0,
            std::vector<KTongMemberItem>{
                {.name = almostLongest + char('A' + int(figure)), .figure = figure, .value = 7 * int(figure)}},
            figure, window.kUnsorted);
    ASSERT_EQ(List().count(), 3);
    EXPECT_EQ(List().row(1)->child("post")->shownText(), "Đội trưởng - 7");
    EXPECT_GE(List().row(0)->child("name")->bounds().origin.x, -0.01f);

    // The window now shows a guild that is not the player's. Its rows cannot be chosen, and even a
    // full page of 25 does not lead to a request for the next.
    window.UpdateInfo({.name = "Wolves"});
    window.UpdateMemberList(0, Page(25), Member, window.kUnsorted);
    Select(0);
    Pull();
    EXPECT_EQ(List().Chosen(), -1);
    Tap("btnentermap");
    EXPECT_EQ(Asked(), Lines{});
    Tap("btnrefresh");
    EXPECT_EQ(Asked(), (Lines{"165/1", "165/3", "165/18", "page 0"}));
    EXPECT_EQ(Get<uint32_t>(last, 7), g_CheckFileExist("Wolves"));
}

TEST_F(GuildWindows, AnnouncementsHaveColoursAndEmoticonsHoweverDamaged) {
    rig.folder.AddLoose(g_StrLower(Gbk("spr/ui3/表情/12.spr")), StripedSprite(3, 10, 10, 1));
    // This picture exists so that an emoticon code taken as a path would show up; the row that
    // names it expects just the two letters.
    rig.folder.AddLoose("spr/secret.spr", StripedSprite(1, 10, 10));
    KuiTongInfoVN& window = OpenAs(Member);
    const auto& area = dynamic_cast<TongAnnouncement&>(*stage.find("announcement"));
    // Shown pieces end in a space. Broken marks must not spoil the rest: "(:12" stays as text,
    // while "<c=red no" loses its first four characters and reads "ed no".
    const std::pair<std::string_view, Lines> rows[] = {
        {"<c=red>War<c>now", {"War ", "now "}},
        {"A(:12)B", {"A ", "12 wide", "B "}},
        {"A(:13)(:..\\..\\secret)(:0|\\spr\\secret.spr)B", {"A ", "B "}},
        {"<c=red>A(:12", {"A ", "(:12 "}},
        {"<c=red no", {"ed ", "no "}},
        {"<c=", {}},
        {"", {}},
    };
    for (const auto& [text, expected] : rows) {
        window.UpdateTongAnnounce(text);
        Lines shown;
        for (const auto& element : area.elements()) {
            const Node& node = *element.nodes.at(0);
            const bool isPicture = element.kind == RichText::Element::Kind::Picture;
            shown.push_back(isPicture ? std::to_string(int(node.contentSize().width)) + " wide" : node.shownText());
        }
        EXPECT_EQ(shown, expected) << text;
    }
    window.UpdateTongAnnounce("x");
    EXPECT_EQ(area.contentSize().height, 12 + 1) << "with its outline";
    window.UpdateTongAnnounce(std::string(255, 'x'));
    EXPECT_LE(area.contentSize().width, 360);
    EXPECT_EQ(area.bounds().center().y, 278);
}

TEST_F(GuildWindows, TypedTextsAreSentOnlyWithinTheirBounds) {
    OpenAs(Master);
    Asked();
    Tap("renboy");
    // The dialog is opened once and stays open through the refusals. An empty title and nine
    // letters bring a message box, eight bring neither box nor request, and seven go out, since
    // the title gets a space added and is then eight long.
    for (const auto& [title, isTold] : {std::pair{"", true}, {"Chín chữ.", true}, {"Tám chữ.", false}}) {
        Enter("new_title", title);
        EXPECT_EQ(TakeBox(), isTold) << title;
    }
    Enter("new_title", "Bảy chữ");
    EXPECT_EQ(Asked(), Lines{"253/8"});
    EXPECT_EQ(GetText(last, 17, 32), Tcvn3("Bảy chữ "));

    Tap("switchside");  // no frame, no dialog: the next one opens
    AddSprites("tong/tongdiary/", {"diarybox"}, 303, 140);
    AddSprites("tong/tongdiary/", {"btn_save", "btn_close"}, 70, 20);
    Tap("diary");
    Enter("new_announcement", "");
    Enter("new_announcement", "100% " + std::string(200, 'a'));
    EXPECT_EQ(Asked(), Lines{"165/6"});
    // The text is cut at 128 letters, 5 + 123, and then gets its space. The percent sign must
    // arrive as typed and not be read as a format.
    EXPECT_EQ(GetText(last, 57, 130), "100% " + std::string(123, 'a') + " ");

    // 4294967301 is 2^32 + 5 and would become 5 in 32 bits, so it has to be refused like 0. 1000
    // is all the money the fixture gives, and it still passes.
    for (const auto& [amount, sent] : {std::pair{"4294967301", Lines{}}, {"0", Lines{}}, {"1000", Lines{"165/1"}}}) {
        Tap("savemoney");
        Enter("input", amount, "btn_confirm_small");
        EXPECT_EQ(Asked(), sent) << amount;
    }
}

TEST_F(GuildWindows, AnyMemberCanBeMovedWhileThereIsASeat) {
    KuiTongInfoVN& window = OpenAs(Master);
    window.UpdateInfo({.name = "Foxes", .directorCount = 7});
    window.UpdateMemberList(100, Page(1, Manager), Member, window.kUnsorted);
    Asked();
    Select(0);
    // He is a captain already, so that choice sends nothing; elder fails because the seven
    // directors fill the seats; student is free.
    for (const auto& [post, sent] : {std::pair{"captain", Lines{}}, {"elder", Lines{}}, {"student", Lines{"253/5"}}}) {
        Tap("appoint");
        Tap(post);
        Tap("confirm");
        EXPECT_EQ(Asked(), sent) << post;
    }
    tong.m_nFigure = Director;
    window.UpdatePlayerPower(Rights({TongRight::AppointDismiss}));
    Tap("appoint");
    EXPECT_TRUE(stage.find("captain") && !stage.find("elder"));
    Tap("cancel");

    AddSprites("tong/tongdelegate/", {"daithanbox"}, 320, 160);
    AddSprites("tong/tongdelegate/", {"thuatuong", "nguyensoai", "tienphong"}, 70, 24);
    window.add(KuiTongDelegateVN::create("Bo", 2), 3);
    EXPECT_FALSE(stage.find("thuatuong"));
    Tap("tienphong");
    Tap("confirm");
    EXPECT_FALSE(stage.find("tienphong"));
    EXPECT_EQ(Asked(), Lines{});
}

TEST_F(GuildWindows, SwitchesSendTheMembersOwnRightsOnceTheyHaveCome) {
    KuiTongInfoVN& window = OpenAs(Master);
    window.UpdateMemberList(0, Page(1, Director), Member, window.kUnsorted);
    Select(0);
    Asked();
    Tap("giverole");
    // These are the player's rights, not those of member 5, for whom the dialog has asked. The
    // switches must stay dead until his come, so the tap adds no request.
    window.UpdateMemberPower(kOwnId, Rights({TongRight::Kick}));
    Tap("Guild_Switch_Side");
    EXPECT_EQ(Asked(), Lines{"165/12"});

    window.UpdateMemberPower(5, Rights({TongRight::MoneyCredit}));
    EXPECT_FALSE(dynamic_cast<Switch&>(*stage.find("Guild_Switch_Side")).isOn());
    Tap("Guild_Diary");
    EXPECT_EQ(Asked(), Lines{"165/9"});
    EXPECT_EQ((Get<std::array<uint32_t, 4>>(last, 13)), (std::array<uint32_t, 4>{5, 8, 1903, 3001}));
}

TEST_F(GuildWindows, TheSheetWantsEightToSixteenLettersAndACamp) {
    AddSprites("tong/tongcreate/", {"bg"}, 230, 160);
    AddSprites("tong/common/", {"bt_cam1", "bt_cam2", "bt_cam3", "btn_confirm"}, 44, 22);
    world.openers().OpenCreatTongSheet();
    for (const auto& name : {std::string("Bảy chữ"), std::string(17, 'a')}) {
        Enter("guild_name", name);
        EXPECT_TRUE(TakeBox()) << name;
    }
    // This has eight letters but more bytes in UTF-8, so it is letters that count.
    Enter("guild_name", "Tám chữ中");
    EXPECT_EQ(Text("description"), "Hãy chọn phe cho bang hội");
    Tap("bt_cam1");
    Tap("bt_cam3");
    Tap("confirm");
    EXPECT_EQ(Asked(), Lines{"253/1"});
    // The camp tapped last wins and stands in byte 4. TCVN3 has no place for the Chinese letter,
    // so a question mark goes out instead.
    EXPECT_EQ(std::pair(int(last[4]), GetText(last, 5, 9)), std::pair(3, Tcvn3("Tám chữ?")));
    EXPECT_FALSE(world.windows().IsOpen(WorldWindowTag::TongCreate));
}

TEST_F(GuildWindows, IsDraggedByItsTopWithinTheScreenAndLeavesNothingBehind) {
    AddSprites("tong/tonglist/", {"bg"}, 144, 530);
    stage.step();
    const size_t objects = stage.objects();
    KuiTongInfoVN& window = OpenAs(Master);
    const auto drag = [&](Vec2 from, Vec2 way) {
        stage.drag(window.frame().toWorld(from), window.frame().toWorld(from) + way);
        stage.step();
        return window.frame().position();
    };
    // A point at 400 is too far down the 550 high frame to grip it; 530 lies in the strip at its
    // top. There, 40 on the screen move the position by 50, from 532 to 582.
    EXPECT_EQ(drag({100, 400}, {40, 0}), (Vec2{532, 292.5f}));
    EXPECT_NEAR(drag({100, 530}, {40, 0}).x, 582, 0.01);
    // The frame stops at the screen's edges. Its position is its centre, so 275 is half its
    // height, and 662 + 378 puts its right side at 1040.
    EXPECT_EQ(drag({100, 530}, {400, -200}), (Vec2{662, 275}));

    // The list and the title dialog are both open when the callback closes the window. They have
    // to go with it, which the object count from before the opening proves.
    Tap("btntonglist");
    Tap("renboy");
    ASSERT_TRUE(g_TongList && stage.find("new_title"));
    world.openers().mFactionCallback();
    stage.step(16ms, 2);
    EXPECT_FALSE(g_TongList);
    EXPECT_EQ(stage.objects(), objects);
}
