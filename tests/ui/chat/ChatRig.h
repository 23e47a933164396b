#pragma once

#include "base/text/Literals.h"
#include "engine/widget/ListView.h"
#include "game/chat/ChatHistory.h"
#include "game/chat/ChatPanel.h"
#include "sample/server/game/Chat.h"
#include "tests/Folders.h"
#include "tests/core/ItemTables.h"
#include "tests/game/GameRig.h"
#include "ui/WindowPorts.h"
#include "ui/chat/KuiChatListVN.h"
#include "ui/chat/Kuiplayerfun.h"

/// The game scene with its chat, and the sample world's channels and layout. Of the emoticons the first is red, the second green and
/// larger, and the third has three frames.
struct ChatRig : GameRig {
    enum Channel : uint32_t { kNear = 1, kWorld = 100, kParty, kFaction, kGuild, kSystem, kCity };

    explicit ChatRig(const std::function<void(GameFolder&)>& more = {})
        : GameRig([&](GameFolder& folder) {
              AddFiles(folder);
              if (more) more(folder);
          }) {}
    ~ChatRig() {
        g_ChatWindows = {};
        g_pChat = &g_NoChat;
    }

    static void AddFiles(GameFolder& folder) {
        const auto addSprite = [&](const std::string& name, const TestSprite& sprite) {
            folder.AddLoose(Gbk(name + ".spr"), sprite.Bytes());
        };
        AddItemTables(folder);
        AddPicture(folder, "img_chat.png", 200, 30);
        addSprite("ui/playerfun/bg", {520, 500});
        addSprite("ui/playerfun/chatbox", {440, 36});
        for (const std::string button : {"ui/playerfun/btn_new", "ui/playerfun/btn_send", "ui/common/btn_close_3",
                                         "ui/selname/chat", "ui/selname/friend", "ui/selname/blacklist",
                                         "ui/selname/searchname", "update10/spr/ui3/btn/icon_chat_vn"})
            addSprite(button, {20, 20, {}, 2});
        addSprite("spr/ui3/表情/01", {24, 24, {255, 0, 0}});
        addSprite("spr/ui3/表情/02", {25, 25, {0, 255, 0}});
        addSprite("spr/ui3/表情/03", {24, 24, {}, 3});
        addSprite("spr/ui3/secret", {24, 24});
        folder.AddLoose(Gbk("ui/表情大全.ini"), "[List]\nCount=3\n");
        for (const std::string name : {"ui/ui3/uiplayerfunvn.ini", "ui/ui3/main_chat.ini"})
            folder.AddLoose(
                name, Tcvn3(engine::asText(engine::readFile(SourceFolder() + "/sample/world/texts/game/" + name))));
        FillChatPort();
    }

    // --- The server speaks ---
    void Activate(std::string_view key, uint32_t id, uint8_t costKind = 0) {
        practice::Message answer(practice::GameAnswer::ChannelControl, 43);
        Receive(answer.Put<uint8_t>(3, 4).Put<uint8_t>(4, 0x22).Text(5, key).Put(37, id).Put(41, costKind));
    }
    void ActivateAll() {
        Activate("Near", kNear);
        Activate("PartyNULL", kParty);
        Activate("World", kWorld);
        Activate("FactionNULL", kFaction);
        Activate("GuildNULL", kGuild);
        Activate("GM", kSystem);
        Activate("City", kCity);
        Forget();
    }
    void Hear(uint32_t channel, std::string_view sender, std::string_view text) {
        Receive(practice::ChannelLine(channel, sender, text));
    }

    // --- The lists ---
    Kuiplayerfun& pad() const { return *Kuiplayerfun::OfScene(); }
    engine::ListView& Tab(ChatListTag tag = ChatListTag::All) const { return chat.history().list(tag); }
    engine::ListView& Page(ChatWindowPage page) const { return *pad().pages().list(page); }
    engine::ListView& ChatList() const { return dynamic_cast<KuiChatListVN&>(chat.list()).list(); }
    static engine::Node& LastText(const engine::ListView& list) {
        return *list.row(list.count() - 1)->child("chat text");
    }

    KgameWorldVN& world = Play();
    ChatPanel& chat = world.chat();
};
