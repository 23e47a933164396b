/*
 * Walks through registration, the choice of a server and a refused login, saving a picture at each
 * stage.
 */
#include "engine/Alert.h"
#include "tests/flow/Road.h"

TEST_F(Road, FromRegistrationToTheCharacters) {
    ASSERT_TRUE(Update());
    SavePicture("2-front");

    Tap("signup");
    ASSERT_TRUE(Reaches("account"));
    Type("account", "kiemkhach");
    Type("password", "matkhau1");
    Type("email", "kiem@khach.vn");
    SavePicture("3-registration");
    Tap("register");
    ASSERT_TRUE(Shows("Đăng ký thành công"));
    SavePicture("3-registered");

    Tap("start");
    ASSERT_TRUE(Reaches("region-1"));
    Tap("region-1");
    SavePicture("4-servers");
    Tap("server-1-0");
    ASSERT_TRUE(Reaches("login"));

    Type("account", "kiemkhach");
    // The account is the one registered above, so the wrong password alone has to bring the
    // refusal.
    Type("password", "sai");
    SavePicture("5-login");
    Tap("login");
    ASSERT_TRUE(Shows("Sai tai khoan hoac mat khau."));
    SavePicture("5-wrong-password");
}
