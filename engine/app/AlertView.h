#pragma once

#include "engine/app/Alert.h"
#include "engine/node/Layer.h"
#include "engine/text/Label.h"

namespace engine {

/// Shows the messages of `alert` at the upper edge, above every scene. A tap dismisses one.
class AlertView : public ColorLayer {
public:
    static AlertView* create();
    bool init();

    void update(Seconds) override;
    bool touchBegan(const Touch&) override;

private:
    void show(const AlertMessage& message);

    Label *m_title = nullptr, *m_text = nullptr;
    AlertMessage m_shown;
};

}  // namespace engine
