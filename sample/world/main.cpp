/*
 * Hands the one folder argument to MakeWorld and returns 2 for wrong usage, 1 for an exception.
 */
#include "sample/world/World.h"

#include <cstdio>
#include <exception>
#include <filesystem>

int main(int count, char** arguments) {
    if (count != 2) {
        std::fputs("usage: make_world OUTPUT_FOLDER\n", stderr);
        return 2;
    }
    try {
        // Appending an empty name ends the path in a slash, which parent_path then removes.
        const auto folder = std::filesystem::path(arguments[1]) / "";
        MakeWorld(folder.parent_path().string());  // with or without a slash at its end
    } catch (const std::exception& problem) {
        std::fprintf(stderr, "make_world: %s\n", problem.what());
        return 1;
    }
    return 0;
}
