/*
 * Tests the registration dialog against a small HTTP server inside the test. The fixture fills in
 * a valid form; a test sets the answer or a fault, submits, and then looks at the message box, at
 * the result given to the callback and at the requests that the server has noted. Answers arrive
 * through the network, so the stage runs in real time and waiting is done with stage.until.
 */
#include "base/ClientSettings.h"
#include "engine/io/Http.h"
#include "engine/test/Stage.h"
#include "engine/widget/EditBox.h"
#include "sample/server/HttpServer.h"
#include "startup/login/RegisterDialog.h"
#include "tests/startup/LoginFiles.h"
#include "widgets/MessageBox.h"

#include <atomic>
#include <gtest/gtest.h>
#include <string.h>

using namespace engine;
using ResultTag = KuiAccreg::ResultTag;

namespace {

class RegisterDialog : public testing::Test {
protected:
    RegisterDialog() {
        files.AddPackagedPicture("show.png", 400, 120);  // what message boxes are written on
        // Notes method, content type and body in one line, so a single comparison covers the whole
        // request.
        service.Handle("/register", [this](const HttpServer::Request& request) {
            requests.push_back(request.method + " " + request.headers.at("content-type") + " " + request.body);
            return answer;
        });
        g_ClientSettings.registerApi = "http://" + service.Address() + "/register";
        stage.show(KuiAccreg::create([this](ResultTag tag, const std::string& message) {
            result = tag;
            resultMessage = message;
        }));
        // The blanks around the name are there on purpose: the request has to carry "abc".
        FillIn("account", "  abc ");
        FillIn("password", "123456");
        FillIn("email", "a@b.c");
    }
    // The settings are global and would otherwise send later tests to a server that is gone.
    ~RegisterDialog() override { g_ClientSettings = {}; }

    void FillIn(const char* box, const char* text) { stage.setEdit(box, text); }
    std::string Message() const {
        const auto* box = stage.find(KuiWarnInfo::kTag);
        return box ? box->shownText() : "";
    }
    /// Taps the button and waits until something has come of it.
    void Submit() {
        stage.tap("register");  // an older message goes
        // Two frames let the old message disappear. Without them the wait below would be over at
        // once, because of the message from the submission before.
        stage.step(16ms, 2);
        EXPECT_TRUE(stage.until([this] { return result || !Message().empty(); }));
    }

    test::Stage stage{test::RealTime};
    LoginFiles files;
    HttpServer::Answer answer;  // before the server, whose threads read it
    std::vector<std::string> requests;
    std::optional<ResultTag> result;
    std::string resultMessage;
    HttpServer service;
};

}  // namespace

// The address is plain http, so the form is sent, but with exactly one warning in the log. The
// requests are compared as a whole list, which also shows that the form went out once and that an
// empty phone is still sent.
TEST_F(RegisterDialog, SendsTheFormAndClosesWhenAllIsWell) {
    answer.body = R"({"success":true,"message":"chào"})";
    testing::internal::CaptureStderr();
    Submit();
    EXPECT_EQ(testing::internal::GetCapturedStderr(),
              "warning [register] the password goes unencrypted to " + g_ClientSettings.registerApi + "\n");
    EXPECT_EQ(result, ResultTag::Registered);
    EXPECT_EQ(resultMessage, "chào");
    EXPECT_FALSE(stage.find("account"));
    EXPECT_EQ(requests,
              std::vector<std::string>{"POST application/json "
                                       R"({"account":"abc","password":"123456","email":"a@b.c","phone":""})"});
}

// The dialog closes only for status 200 together with success: a 409 that claims success keeps it
// open. A message from the server is shown as it is; without one the dialog has its own texts for
// an invalid answer and for a busy server.
TEST_F(RegisterDialog, StaysOpenAndSaysWhy) {
    const struct {
        HttpServer::Answer answer;
        const char* message;
    } rows[] = {
        {{200, R"({"success":false,"message":"đã có"})"}, "đã có"},
        {{409, R"({"success":true,"message":"đã có"})"}, "đã có"},
        {{200, "{}"}, "Phản hồi đăng ký không hợp lệ."},
        {{503, ""}, "Máy chủ đăng ký đang bận. Vui lòng thử lại."},
    };
    for (const auto& r : rows) {
        answer = r.answer;
        Submit();
        EXPECT_EQ(Message(), r.message);
    }
    // The answer itself would be good, but the connection breaks while it is sent, so it must not
    // count. The password stays in its field for another try.
    answer = {200, R"({"success":true})"};
    service.Misbehave("/register", HttpServer::Fault::Cut);
    Submit();
    EXPECT_EQ(Message(), "Không thể kết nối máy chủ đăng ký. Vui lòng thử lại.");
    EXPECT_EQ(stage.textOf("password"), "123456");
    EXPECT_FALSE(result);
}

TEST_F(RegisterDialog, SendsNothingThatIsWrongOrUnsafe) {
    FillIn("email", "a");
    Submit();
    EXPECT_EQ(Message(), "Email không hợp lệ.");
    FillIn("email", "a@b.c");
    // The address is changed while the dialog is open and counts all the same, since it is read at
    // each submission.
    for (const char* address : {"", "ftp://127.0.0.1/register"}) {
        g_ClientSettings.registerApi = address;
        Submit();
        EXPECT_EQ(Message(), "Chức năng đăng ký tài khoản chưa được cấu hình.") << address;
    }
    EXPECT_TRUE(requests.empty());
}

// While the server stalls, something lies over the buttons and fields, so a tap at their centre
// does not reach them and the form cannot be sent twice.
TEST_F(RegisterDialog, WaitsForTheAnswer) {
    answer.body = R"({"success":true})";
    service.Misbehave("/register", HttpServer::Fault::Stall);
    stage.tap("register");
    stage.step(16ms, 2);
    EXPECT_TRUE(stage.shows("Đang gửi..."));
    for (const char* name : {"register", "cancel", "account"}) {
        const auto* node = stage.find(name);
        EXPECT_NE(stage.whoGets(node->worldBounds().center()), node) << name;
    }
}

// The address checker tells of each piece of memory that is given back.
extern "C" [[gnu::weak]] int __sanitizer_install_malloc_and_free_hooks(void (*onMalloc)(const volatile void*, size_t),
                                                                       void (*onFree)(const volatile void*));
// A weak function that nobody defines has the address null, so the test links without the checker
// too and can ask whether it is there.
extern "C" [[gnu::weak]] size_t __sanitizer_get_allocated_size(const volatile void*);

static constexpr char kSecret[] = "not-to-be-found-by-anybody";
// Atomic, because memory may be given back on any thread.
static std::atomic<bool> l_isWatching = false;
static std::atomic<int> l_copiesLeft = 0;

// Runs inside each release of memory, while the contents can still be read. It must not allocate
// or free anything itself, or it would be called again from within. The block need not end in a
// zero, so the search goes by its size.
static void LookForSecret(const volatile void* memory) {
    if (!l_isWatching) return;
    const size_t size = __sanitizer_get_allocated_size(memory);
    if (memmem(const_cast<const void*>(memory), size, kSecret, strlen(kSecret))) l_copiesLeft++;
}

TEST_F(RegisterDialog, LeavesNoPasswordInMemoryThatItGivesBack) {
    // The address is tested before the call, which would otherwise jump to null. Being static, the
    // hook is installed once, even if the test is repeated in one run.
    static const bool isHeard = __sanitizer_install_malloc_and_free_hooks &&
                                __sanitizer_install_malloc_and_free_hooks([](auto...) {}, LookForSecret);
    if (!isHeard) GTEST_SKIP() << "needs the address checker";
    FillIn("password", kSecret);
    g_ClientSettings.registerApi = "http://127.0.0.1:1/register";  // nobody is there, who would have copies of his own
    // Watching begins after the field is filled, so copies made by the test's own typing are not
    // counted.
    l_isWatching = true;
    Submit();
    // Closed while still watched, so that what the HTTP side holds of the request is looked at as
    // well.
    http().close();
    l_isWatching = false;
    EXPECT_EQ(l_copiesLeft, 0);
}

// Return opens the next field, and in the last one it submits the form.
TEST_F(RegisterDialog, ReturnGoesFromFieldToField) {
    stage.tap("account");
    for (const char* next : {"password", "email", "phone"}) {
        stage.key(Key::Return);
        stage.step(16ms, 2);
        ASSERT_TRUE(EditBox::openBox()) << next;
        EXPECT_EQ(EditBox::openBox()->name(), next);
    }
    answer.body = R"({"success":true})";
    stage.key(Key::Return);
    EXPECT_TRUE(stage.until([this] { return result.has_value(); }));
}

TEST_F(RegisterDialog, CanBeCancelled) {
    stage.tap("cancel");
    stage.step(16ms, 2);
    EXPECT_EQ(result, ResultTag::Cancelled);
    EXPECT_FALSE(stage.find("account"));
}
