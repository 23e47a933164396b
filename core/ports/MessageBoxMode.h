#pragma once

enum class MessageBoxMode {
    Timed,      ///< in the game scene it leaves the game after 2 s; elsewhere it stays
    Modal,      ///< the first touch anywhere closes it and still reaches what lies below
    Reconnect,  ///< can be dragged, has buttons to leave and to log in again; nothing below hears of touches
    Meridian,   ///< as Modal, with a button that confirms a meridian point
};
