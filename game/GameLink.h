#pragma once

#include "engine/node/Object.h"
#include "engine/node/Types.h"
#include "game/ConnectionWatch.h"

#include <cstdint>
#include <span>
#include <string_view>

class KgameWorldVN;
class KuiWarnInfo;

/// The game scene's tie to its server: it takes the messages, follows a switch to another server, notices a lost connection,
/// covers the world while there is none to show, and leaves the game.
class GameLink {
public:
    explicit GameLink(KgameWorldVN& scene) : m_scene(scene) {}

    // --- In each frame ---
    void Pump();                     ///< all messages that wait
    void Watch(engine::Seconds dt);  ///< a lost connection, or a world that does not come, brings the reconnect box

    // --- Whether the world is shown ---
    /// Off counts only while the player is not in the world.
    void setIsPaint(bool paint);
    void showMapLoadingOverlay();
    void hideMapLoadingOverlay();

    // --- A new connection ---
    void ProcessSwitchGameSvrMsg(std::span<const uint8_t> message);  ///< begins to connect to the next game server
    void Reconnect();                                                ///< shows the reconnect box
    /// The same, but the world is released, and the box has a text; nothing while the player is in the world. With `replace` it
    /// takes the place of another box. A reconnect box that is there tries again instead.
    void GiveUpWorld(std::string_view text, bool replace);
    void cleanClient();  ///< closes the game session and forgets what waits

    /// Chat channels and stored skills are set up once the own character has been drawn for a while: when the scene begins,
    /// and again after this.
    void setUpChatChannel() { m_setUpCountdown = kSetUpDelay; }
    void OwnCharacterDrawn();

    // --- Leaving ---
    /// Logs out and releases the world. The front scene follows; with `keepSession` this one stays, for the reconnect box.
    void _quitGame(bool keepSession);
    bool HasLeft() const { return m_left; }  ///< the front scene has been asked for

private:
    static constexpr int kSetUpDelay = 90;  // drawn frames

    KuiWarnInfo* ReconnectBox() const;  ///< null while none shows
    void EndSwitch();
    void OpenReconnectBox(std::string_view text, bool replace);

    KgameWorldVN& m_scene;
    ConnectionWatch m_watch;
    bool m_isSwitching = false;  ///< from one game server to the next
    int m_setUpCountdown = kSetUpDelay;
    bool m_left = false;

    // Nothing calls these yet.
public:
    void KickOutGame();  ///< tells the player so
};
