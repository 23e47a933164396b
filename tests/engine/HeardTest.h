#pragma once

#include "engine/test/Stage.h"

#include <functional>
#include <gtest/gtest.h>
#include <string>

/// A test whose widgets write down what they tell.
struct HeardTest : testing::Test {
    /// What was told after some input.
    std::string after(const std::function<void()>& input, int frames = 1) {
        heard.clear();
        input();
        stage.step(std::chrono::milliseconds(16), frames);
        return heard;
    }

    engine::test::Stage stage;
    std::string heard;
};
