#include "sample/world/World.h"

#include <cstdio>
#include <exception>

int main(int count, char** arguments) {
    if (count != 2) {
        std::fputs("usage: make_world OUTPUT_FOLDER\n", stderr);
        return 2;
    }
    try {
        MakeWorld(arguments[1]);
    } catch (const std::exception& problem) {
        std::fprintf(stderr, "make_world: %s\n", problem.what());
        return 1;
    }
    return 0;
}
