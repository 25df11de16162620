/*
 * Packs the pictures named on the command line into one sheet page.
 */
#include <cstdio>

#include "content/SheetPacker.h"

int main(int count, char** arguments) {
    if (count < 3) {
        std::fputs("usage: pack_sheet PAGE PICTURE...\n", stderr);
        return 2;
    }
    return content::packSheet({arguments + 2, arguments + count}, arguments[1]) ? 0 : 1;
}
