#include "tests/flow/Road.h"
#include "tests/net/Attempts.h"

#include <utility>

using practice::Conduct;
using practice::Step;

TEST_F(Road, RegistersAndMakesACharacter) {
    ASSERT_TRUE(Update());
    SavePicture("2-front");
    Tap("btn_signup");
    ASSERT_TRUE(Reaches("register"));
    Type("account", "kiemkhach");
    Type("password", "matkhau1");
    Type("email", "kiemkhach@example.com");
    SavePicture("3-registration");
    Tap("register");
    ASSERT_TRUE(Shows("Đăng ký thành công"));
    SavePicture("3-registered");
    Tap(engine::Vec2{5, 5});  // beside the box, which closes

    ASSERT_TRUE(ChooseServer());
    SavePicture("5-login");
    LogIn("kiemkhach", "khongnho");
    ASSERT_TRUE(Shows("Sai tai khoan hoac mat khau."));
    SavePicture("5-wrong-password");
    Tap(engine::Vec2{520, 290});  // a tap on the error leads back to the servers
    ASSERT_TRUE(ConnectServer());
    LogIn("kiemkhach", "matkhau1");

    ASSERT_TRUE(Reaches("btn_creplayer"));
    SavePicture("6-no-characters");
    ASSERT_TRUE(ChooseHomeTown());
    Tap("btn_2");
    Type("name", "Lan");
    Tap("btn_confirm");
    EXPECT_TRUE(Shows("Tên quá ngắn hoặc quá dài."));
    SavePicture("8-name-refused");
    Tap("btn_4");
    Type("name", "Mộc Lan");
    stage.step(120ms, 10);
    SavePicture("8-creation");
    Tap("btn_confirm");
    ASSERT_TRUE(Shows("loading..."));
    SavePicture("10-loading");
    ASSERT_TRUE(ReachesWorld());

    ASSERT_TRUE(Update());  // another day
    ASSERT_TRUE(ChooseServer());
    Tap("login");  // the client remembers account and password
    ASSERT_TRUE(Shows("Mộc Lan"));
    stage.step(120ms, 3);
    SavePicture("9-characters");
    Tap("btn_confirm_1");
    ASSERT_TRUE(ReachesWorld());
    ASSERT_TRUE(LeaveWorld());
    EXPECT_EQ(stage.alerts(), std::vector<std::string>());

    ASSERT_TRUE(ChooseServer());
    {
        const auto ticket = server.Admit(Tcvn3("Mộc") + "\xD9Lan");
        CGameClient elsewhere;
        ASSERT_TRUE(ReachesGameServer(elsewhere, ticket.port, ticket.pass));
        Tap("login");
        ASSERT_TRUE(Shows("Tai khoan dang dang nhap hoac chua thoat hoan tat."));
        SavePicture("5-account-in-use");
        EXPECT_TRUE(elsewhere.IsUsingGameSession());
    }
    Tap(engine::Vec2{520, 290});
    ASSERT_TRUE(ConnectServer());
    LogIn("nguoikhac", "matkhau2");
    ASSERT_TRUE(Reaches("btn_creplayer"));
    ASSERT_TRUE(ChooseHomeTown());
    Type("name", "Mộc Lan");
    Tap("btn_confirm");
    ASSERT_TRUE(Reaches("btn_start"));
    EXPECT_EQ(stage.alerts().back(), "Không tạo được nhân vật. Tên này có thể đã có người dùng.");
}

TEST_F(Road, TellsWhenTheGatewayIsSilentOrGoes) {
    ASSERT_TRUE(Update());
    server.Tell(Step::Gateway, Conduct::StaySilent);
    Tap("btn_start");
    ASSERT_TRUE(Reaches("region-1"));
    Tap("region-1");
    CGameClient hasty({.greeting = 1s});  // the client's own waits ten seconds
    CGameClient* const own = std::exchange(g_pClient, &hasty);
    Tap("server-1-0");
    const auto isTold = Shows("Không thể kết nối máy chủ");
    g_pClient = own;
    ASSERT_TRUE(isTold);
    SavePicture("4-no-gateway");
    Tap(engine::Vec2{20, 20});  // anywhere: the message goes

    server.Tell(Step::Gateway, Conduct::Serve);
    server.Tell(Step::Login, Conduct::HangUp);
    ASSERT_TRUE(ConnectServer());
    LogIn("khach", "matkhau");
    EXPECT_TRUE(Shows("Không thể kết nối máy chủ"));
}
