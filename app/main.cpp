/*
 * Checks the argument count, which includes the program's own name, and passes folders, title and
 * steps on to the application; a wrong count answers 2.
 */
#include "app/ClientApplication.h"

#include <cstdio>
#include <cstdlib>

int main(int count, char** arguments) {
    if (count < 3 || count > 5) {
        std::fputs(
            "usage: client PACKAGED_FOLDER STORAGE_FOLDER [TITLE [STEPS]]\n"
            "  STEPS  by which the window stands beside that of the first client\n",
            stderr);
        return 2;
    }
    // atoi makes 0 of text that is no number, the same as leaving STEPS out.
    return ClientApplication().Run(arguments[1], arguments[2], count > 3 ? arguments[3] : "client",
                                   count > 4 ? std::atoi(arguments[4]) : 0);
}
