#pragma once

#include "sample/server/GameMessages.h"

#include <cstdint>
#include <string>

/// The commonest messages of the game server, in its own numbering and layouts, for `CoreRig::Receive`.
namespace ServerSays {

using practice::Message;
namespace Answer = practice::GameAnswer;

/// A character that comes into sight. The default is a monster near the place where the own character enters.
struct Npc {
    uint32_t id = 20001;
    int x = 5500, y = 10700;
    int row = 0;  ///< of the character table; -1 a man, -2 a woman
    int kind = 0, camp = 5, series = 0, level = 1;
    std::string name = "goblin";
};

/// The one who plays here, in the middle of region (10, 10).
struct Own {
    uint32_t id = 10001;
    int map = 1, x = 5376, y = 10752;
    int sex = 0, series = 0, level = 10;
    int life = 500, mana = 300, stamina = 200;
    int strength = 20, dexterity = 20, vitality = 20, energy = 20;
    int money = 0, storedMoney = 0;
    bool fightStance = true;
    uint32_t frame = 1000;  ///< of the world
    std::string name = "Ann";
};

inline Npc OtherPlayer(uint32_t id, std::string name, int x = 5300, int y = 10700) {
    return {.id = id, .x = x, .y = y, .row = -1, .kind = 1, .camp = 0, .name = std::move(name)};
}

inline Message World(int map, int x, int y, uint32_t frame) {
    return Message(Answer::SyncWorld).Put(1, map).Put(9, y / 1024 << 16 | x / 512).Put(14, frame);
}

inline Message Sight(const Npc& npc) {
    Message message(Answer::SyncNpc, 34 + npc.name.size());
    message.Put<uint8_t>(3, npc.camp)
        .Put<uint8_t>(4, npc.series)
        .Put<uint8_t>(5, 128)
        .Put(6, npc.y)
        .Put<uint8_t>(10, 1);
    message.Put<uint8_t>(11, npc.camp).Put(12, npc.x).Put<uint8_t>(19, npc.kind).Put(20, npc.id);
    return message.Put<int16_t>(28, npc.level).Put<int16_t>(30, npc.row).Text(33, npc.name);
}

/// Keeps a character alive in the client. `life` is in 2048ths, 0 is full; `doing` 1 stands.
inline Message StillThere(uint32_t id, int x, int y, int camp, int life = 0, int doing = 1) {
    Message message(Answer::SyncNpcMin);
    message.Put(1, id).Put(5, x).Put<uint8_t>(9, camp).Put(11, y);
    return message.Put<uint8_t>(15, life).Put<uint8_t>(16, life >> 8 << 5 | doing);
}

/// `kind` is the command: 2 walk, 3 run, 5 skill, 8 sit, 9 hurt. A skill at a character has x -1 and its id as y.
inline Message Action(uint32_t id, int kind, int x, int y, int value = 0, int level = 0) {
    return Message(Answer::Action).Put(1, id).Put<uint8_t>(5, kind).Put(6, x).Put(10, y).Put(14, value).Put(18, level);
}

inline Message Looks(uint32_t id, bool fightStance, int walkSpeed = 5, int runSpeed = 10) {
    Message message(Answer::SyncPlayer, 24);
    message.Put<uint8_t>(3, walkSpeed).Put<uint8_t>(5, runSpeed).Put(9, id).Put<uint8_t>(13, 255);
    return message.Put<uint8_t>(14, fightStance ? 4 : 0);
}

inline Message OwnFigures(const Own& own) {
    Message message(Answer::SyncCurPlayer);
    message.Put(1, own.id).Put<uint8_t>(5, own.level).Put<uint8_t>(10, own.sex).Put<uint8_t>(12, own.series);
    message.Put<uint16_t>(6, own.life).Put<uint16_t>(8, own.stamina).Put<uint16_t>(13, own.mana);
    message.Put<uint16_t>(21, own.energy).Put<uint16_t>(27, own.strength).Put<uint16_t>(29, own.dexterity);
    message.Put<uint16_t>(31, own.vitality).Put<uint8_t>(46, 255).Put<uint8_t>(51, 255);
    return message.Put(56, own.storedMoney).Put(60, own.money);
}

inline Message OwnPools(int life, int mana, int stamina) {
    return Message(Answer::SyncCurNormalData).Put<uint16_t>(1, stamina).Put(3, mana).Put(7, life);
}

struct LearnedSkill {
    int id = 0, level = 1;
};
inline Message Skills(const std::vector<LearnedSkill>& skills) {
    Message message(Answer::SyncAllSkill, 3 + 6 * skills.size());
    for (size_t i = 0; i < skills.size(); i++)
        message.Put<uint16_t>(3 + 6 * i, skills[i].id).Put<uint8_t>(5 + 6 * i, skills[i].level);
    return message;
}

inline Message Death(uint32_t id) { return Message(Answer::Death).Put(1, id); }
inline Message Gone(uint32_t id) { return Message(Answer::RemoveNpc).Put(1, id); }

}  // namespace ServerSays
