#include "app/ClientApplication.h"

#include <cstdio>

int main(int count, char** arguments) {
    if (count != 3) {
        std::fputs("usage: client PACKAGED_FOLDER STORAGE_FOLDER\n", stderr);
        return 2;
    }
    return ClientApplication().Run(arguments[1], arguments[2]);
}
