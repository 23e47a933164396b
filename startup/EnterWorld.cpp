#include "engine/app/Alert.h"
#include "net/CGameClient.h"
#include "startup/Scenes.h"

std::function<engine::Scene*()> g_EnterWorld = [] {
    engine::alert("Thế giới trò chơi vẫn đang được xây dựng. Hẹn gặp lại bạn trong phiên bản tới!", "Thông báo");
    LeaveServers();
    return FrontScene();
};
