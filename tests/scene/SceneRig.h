#pragma once

#include "engine/test/Stage.h"
#include "scene/draw/WorldView.h"
#include "tests/core/CoreRig.h"

#include <functional>
#include <string>
#include <vector>

/// A sprite file whose frames are rectangles of one colour, with their feet, the middle of the lower edge, as its centre.
struct TestSprite {
    int width = 20, height = 40;
    engine::Color color;
    int frames = 1, directions = 1;
    int interval = 50;    ///< milliseconds a frame
    bool centred = true;  ///< off: its centre is (0, 0)
    int offsetX = 0, offsetY = 0;

    std::string Bytes() const;
};

/// What must stand before the core starts.
struct SceneStage {
    SceneStage();
    ~SceneStage();

    engine::test::Stage stage;
};

/// A started core with all of the scene plugged in, on a stage: real place, pictures, overheads and sound.
///
///     SceneRig rig([](GameFolder& folder) { folder.AddLoose("spr/tree.spr", TestSprite{}.Bytes()); });
///     rig.ShowWorld();
///     const int own = rig.EnterWorld();
///     rig.Tick(3);
///     rig.stage.step();
///
/// Map 1 and map 2 are bare land. Searched ways lead only through the two regions that have a file: the one where the own
/// character enters, and the next to the west. There are figures for both kinds of players and for the characters of the core's
/// rig; see FigureFiles.h.
class SceneRig : public SceneStage, public CoreRig {
public:
    explicit SceneRig(const std::function<void(GameFolder&)>& addFiles = {});
    ~SceneRig();

    /// A scene that is only the world view, and a game scene that "exists" for the core. Not for who brings the real one.
    WorldView& ShowWorld();

    void Tick(int frames = 1);  ///< logic frames, each with its capture

    /// One frame of the stage in which the world view shows what `paint` hands over, in place of the place.
    void Paint(const std::function<void()>& paint);
};
