#include "ui/social/KuiSelPlayerChatFunVN.h"

#include "ui/social/Contacts.h"

using namespace engine;

KuiSelPlayerChatFunVN* KuiSelPlayerChatFunVN::create(std::string_view name, Vec2 corner) {
    return make<KuiSelPlayerChatFunVN>(name, corner);
}

bool KuiSelPlayerChatFunVN::init(std::string_view name, Vec2 corner) {
    if (!ButtonPopup::init(corner)) return false;
    m_player = name;
    const bool isWhole = AddChoice("\\ui\\selname\\chat.spr", [this] { ChatCallBackFunc(); }) &&
                         AddChoice("\\ui\\selname\\friend.spr", [this] { FriendCallBackFunc(); }) &&
                         AddChoice("\\ui\\selname\\blacklist.spr", [this] { BackListCallBackFunc(); }) &&
                         AddChoice("\\ui\\selname\\searchname.spr", [] {});
    isWhole ? ArrangeChoices(0) : RemoveChoices();
    return true;
}

void KuiSelPlayerChatFunVN::ChatCallBackFunc() const { BeginWhisper(m_player); }
void KuiSelPlayerChatFunVN::FriendCallBackFunc() const { AskForFriendship(m_player); }
void KuiSelPlayerChatFunVN::BackListCallBackFunc() const { PutOnBlackList(m_player); }
