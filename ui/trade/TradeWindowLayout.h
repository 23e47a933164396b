#pragma once

#include "ui/item/ItemGrid.h"

#include <string>

class KIniFile;

/// Where things lie in the frame of the trade window. A y counts from its lower edge, unless it is one `fromTop`.
struct TradeWindowLayout {
    static const TradeWindowLayout& Current();  ///< its file is read once in a process
    explicit TradeWindowLayout(const KIniFile&);

    struct Text {
        float x, fromTop, fontSize;
        float width = 0;  ///< above 0: a wider text shrinks
    };

    GridGeometry bag, ownOffer, partnerOffer;
    float cellInset;
    engine::Rect bagList, ownOfferList, partnerOfferList;  ///< the bag's height is what it lacks of the frame's

    Text partnerName, partnerInfo, partnerMoney, status;
    float infoLineHeight;

    engine::Vec2 bagMoney;
    float bagMoneyFontSize;
    struct {
        engine::Vec2 middle;
        engine::Size size;
        std::string font;
        float fontSize;
        int maxLength;
    } moneyInput;

    engine::Vec2 ok, confirm, close;  ///< from the middle of the lower edge
    engine::Vec2 okTick, confirmTick;
};
