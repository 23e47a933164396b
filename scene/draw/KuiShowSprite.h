#pragma once

#include "engine/node/Callback.h"
#include "engine/node/Layer.h"
#include "engine/node/Sprite.h"
#include "scene/draw/Kgetinidata.h"

#include <cstdint>
#include <functional>
#include <string>
#include <string_view>

struct ShowSpriteOptions {
    bool ownClock = false;        ///< moves the frame clock on: nobody else does outside the game scene
    bool touchTest = false;       ///< a finger that goes down on the picture calls the owner
    bool claimTouch = false;      ///< nobody behind hears of any touch
    bool centred = false;         ///< frames lie around the show position, not above and right of it
    bool subtractCentre = false;  ///< frames are moved by the sprite's centre point
    bool leaveOutOffset = false;  ///< frames are not placed by their own offsets
    int frameCount = 0;           ///< unless 0, only so many frames take part
    bool glow = false;            ///< dark pixels turn transparent,
    bool keepColours = false;     ///< and the others are not brightened
};

/// Shows a sprite from the packs: a still picture, or an animation that goes on for as long as it is drawn.
class KuiShowSprite : public engine::Layer {
public:
    /// Gets the frame box when the picture was touched, and null at the end of an animation or of the node.
    using Callback = std::function<void(engine::Node* frameBox)>;

    /// Always a node; an empty one when there is no such sprite.
    static KuiShowSprite* create(std::string_view path, float x, float y, Callback callback = {},
                                 const ShowSpriteOptions& options = {});
    bool init(std::string_view path, engine::Vec2 position, Callback callback, const ShowSpriteOptions& options);

    void upSpriteData(std::string_view path);                     ///< goes on with another sprite, from its first frame
    void setNotifyAtEnd(bool notify) { m_notifyAtEnd = notify; }  ///< calls the owner once, when the last frame shows
    void setShowPosition(float x, float y);
    engine::Size getShowSize() const { return m_showSize; }  ///< the sprite's full area

    void update(engine::Seconds) override;
    void draw(engine::Renderer&) override;
    bool touchBegan(const engine::Touch&) override;

protected:
    virtual void OnStep() {}  ///< the next frame is shown

private:
    engine::Texture* LoadFrame(int frame, SPRFRAMSINFO& info) const;
    void StartAnimation(const SPRFRAMSINFO& info);
    void ShowFirst(engine::Texture* texture, const SPRFRAMSINFO& info);
    void ShowPicture(engine::Texture* texture, engine::Vec2 position);
    engine::Vec2 FramePosition(const SPRFRAMSINFO& info) const;

    ShowSpriteOptions m_options;
    engine::Callback<void(engine::Node*)> m_callback;
    bool m_notifyAtEnd = false;

    std::string m_path;
    int m_frameCount = 0, m_frame = 0;
    uint32_t m_interval = 0;  ///< milliseconds a frame
    uint32_t m_lastStep = 0;  ///< on the frame clock

    engine::Size m_showSize;
    engine::Ref<engine::Node> m_frameBox;   ///< as large as the sprite's full area; none without a sprite
    engine::Ref<engine::Sprite> m_picture;  ///< in the frame box

    // Nothing calls these yet.
public:
    void setcoloseButton(Callback callback) { m_callback = std::move(callback); }
    void setShowTga(int tag);           ///< tag of the frame box, by which a touch is told from others
    int getShowTga() const;             ///< -1 without a frame box
    void setShowVisible(bool visible);  ///< the picture
    void removeShowSprite();            ///< calls the owner, then leaves the parent
};
