#pragma once

#include "engine/node/Layer.h"
#include "startup/login/RegisterDialog.h"

#include <string>

/// The first screen after the update, to which all others fall back: start, settings, sign up, exit.
class Klogin_f_VN : public engine::Layer {
public:
    static Klogin_f_VN* create() { return engine::make<Klogin_f_VN>(); }
    bool init();

private:
    void PlayTitleTune();
    void AddButtons();

    void mianLoginCallback();   ///< start
    void mianCancelCallback();  ///< settings
    void accRegCallback();      ///< sign up
    void closeAccCallback(KuiAccreg::ResultTag result, const std::string& message);

    engine::Ref<engine::Node> m_buttons;  ///< hidden while the settings or the registration are open
};
