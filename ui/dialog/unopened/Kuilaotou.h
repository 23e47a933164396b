// Nothing calls these yet.

#pragma once

#include "ui/common/GameWindow.h"

#include <array>

/// The older choice of a reward: three pictures under a title. The server is told the number of the picture that is touched;
/// any other touch closes the window.
class Kuilaotou : public GameWindow {
public:
    using Pictures = std::array<int, 3>;

    static Kuilaotou* create(std::string_view title, const Pictures&, OnClose onClose);
    bool init(std::string_view title, const Pictures&, OnClose onClose);

    bool touchBegan(const engine::Touch&) override;

private:
    void AddTitle(std::string_view title);
    void AddRewards(const Pictures&);
    void btnCallBackFunc(int picture);
};
