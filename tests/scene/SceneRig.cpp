#include "tests/scene/SceneRig.h"

#include "base/file/SprWriter.h"
#include "scene/ScenePorts.h"
#include "scene/draw/ImageStore.h"
#include "scene/draw/RepresentFrame.h"
#include "scene/place/KScenePlaceC.h"
#include "tests/scene/FigureFiles.h"
#include "tests/scene/place/RegionBytes.h"

#include <utility>

std::string TestSprite::Bytes() const {
    SprWriter writer(offsetX + width, offsetY + height);
    writer.head.centreX = static_cast<uint16_t>(centred ? offsetX + width / 2 : 0);
    writer.head.centreY = static_cast<uint16_t>(centred ? offsetY + height : 0);
    writer.head.directions = static_cast<uint16_t>(directions);
    writer.head.interval = static_cast<uint16_t>(interval);
    std::vector<uint8_t> rgba;
    for (int i = 0; i < width * height; i++) rgba.insert(rgba.end(), {color.r, color.g, color.b, color.a});
    for (int i = 0; i < frames; i++) writer.AddFrame(rgba, width, height, offsetX, offsetY);
    return std::string(engine::asText(writer.Finish()));
}

SceneStage::SceneStage() {
    m_ImageStore.Free();
    PlugScenePorts();
}

SceneStage::~SceneStage() { UnplugScenePorts(); }

SceneRig::SceneRig(const std::function<void(GameFolder&)>& addFiles)
    : CoreRig([&](GameFolder& files) {
          for (const std::string map : {"town", "field"}) {
              files.AddLoose("maps/" + map + ".wor", "[MAIN]\nrect=0,0,40,40\n");
              for (const int x : {9, 10}) files.AddLoose(RegionBytes::Path({x, 10}, "Region_C.dat", map), "-");
          }
          AddFigureFiles(files);
          if (addFiles) addFiles(files);
      }) {}

// The loader reads in the folder, which goes before the stage does.
SceneRig::~SceneRig() { g_ScenePlace.Terminate(); }

WorldView& SceneRig::ShowWorld() {
    Plug<RecordingGameWorld>(g_pGameWorld);
    WorldView* view = WorldView::create();
    stage.show(view);
    view->setCameraZoom(1);
    return *view;
}

void SceneRig::Tick(int frames) {
    for (int frame = 0; frame < frames; frame++) {
        Step();
        if (g_pWorldView) g_pWorldView->represent().CaptureMobileRenderTick();
    }
}

void SceneRig::Paint(const std::function<void()>& paint) {
    struct Painter : engine::Node {
        std::function<void()> work;
        void draw(engine::Renderer&) override { work(); }
    };
    const bool wasConnected = connected;
    auto* painter = engine::make<Painter>();
    painter->work = [&] {
        g_pWorldView->PaintFrame(paint);
        connected = false;  // so the view, whose turn is next, leaves the place out
    };
    g_pWorldView->parent()->add(painter, WorldView::kZ - 1);
    stage.step();
    painter->remove();
    connected = wasConnected;
}
