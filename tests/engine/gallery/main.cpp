#include "engine/app/App.h"
#include "tests/engine/gallery/Gallery.h"
#include "tests/engine/gallery/Pictures.h"

#include <cstdlib>
#include <filesystem>
#include <gtest/gtest.h>
#include <iostream>

// gallery [FOLDER]: everything that the engine can show, on a few screens. With a display it opens a window; without one, or
// when a folder is named, it plays through all screens and saves pictures of them there (else beside the program).

using namespace engine;
namespace fs = std::filesystem;

static bool hasDisplay() { return std::getenv("DISPLAY") || std::getenv("WAYLAND_DISPLAY"); }

static int showWindow() {
    Config config;
    config.title = "Gallery";
    config.storage = (fs::temp_directory_path() / "engine-gallery").string();
    config.font = "/usr/share/fonts/truetype/dejavu/DejaVuSans.ttf";
    return run(config, [] {
        gallery::drawPictures();
        auto* const scene = Scene::create();
        scene->add(gallery::Gallery::create());
        return scene;
    });
}

static int savePictures(const fs::path& folder) {
    test::Stage stage;
    gallery::drawPictures();
    stage.show(gallery::Gallery::create());
    for (const auto& page : gallery::pages()) {
        stage.tap(page.title);
        stage.step();
        page.play(stage, [&](const char* name) {
            stage.step();
            stage.savePicture((folder / name).string() + ".png");
        });
    }
    std::cout << "pictures in " << folder.string() << '\n';
    return testing::UnitTest::GetInstance()->Passed() ? 0 : 1;  // a tap that did not reach its target has failed
}

int main(int count, char** arguments) {
    if (count < 2 && hasDisplay()) return showWindow();
    const auto beside = fs::canonical("/proc/self/exe").parent_path() / "gallery-pictures";
    return savePictures(count < 2 ? beside : fs::absolute(arguments[1]));
}
