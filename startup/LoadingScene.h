#pragma once

#include "engine/node/Layer.h"
#include "engine/node/ProgressBar.h"
#include "engine/text/Label.h"

/// Between the choice of a character and the game: shows a picture for a second, while the core takes the game server's first
/// messages. So the game scene finds world and player ready.
class KTranSenceVN : public engine::Layer {
public:
    bool init();

    void update(engine::Seconds) override;
    void onExit() override;

private:
    void AddProgress();
    void startload();
    void loadingCallBack();
    void loadSuccess();

    int m_loaded = 0;
    engine::Ref<engine::Label> m_percentage;
    engine::Ref<engine::ProgressBar> m_bar;
};
