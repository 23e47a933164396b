#pragma once

#include "engine/node/Object.h"
#include "engine/node/Types.h"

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
    void WatchSession(engine::Seconds dt);   ///< a connection that stays down brings the reconnect box
    void Pump();                             ///< all messages that wait
    void WatchPainting(engine::Seconds dt);  ///< a world that does not come brings that box too

    // --- Whether the world is shown ---
    /// Off counts only while the player is not in the world; asked too often in a row, it reconnects.
    void setIsPaint(bool paint);
    void showMapLoadingOverlay();
    void hideMapLoadingOverlay();

    // --- A new connection ---
    bool ProcessSwitchGameSvrMsg(std::span<const uint8_t> message);  ///< true: the next game server is connected
    /// Shows the reconnect box, or has the one that shows try again. Without `force` only when something is amiss.
    void Reconnect(bool force);
    /// The same, but the world is released, and the box has a text. With `replace` it takes the place of another box.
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
    void KickOutGame();                      ///< tells the player so

private:
    static constexpr int kSetUpDelay = 90;  // drawn frames

    KuiWarnInfo* ReconnectBox() const;  ///< null while none shows
    void OpenReconnectBox(std::string_view text, bool replace);

    KgameWorldVN& m_scene;
    engine::Seconds m_sessionDown{}, m_withoutPlayer{};
    int m_paintOffCount = 0;
    int m_setUpCountdown = kSetUpDelay;
    bool m_left = false;
};
