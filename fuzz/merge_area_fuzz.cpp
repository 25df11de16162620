#include <cstdlib>

#include "engine_ext/texmerge/Json11Utils.h"
#include "engine_ext/texmerge/ModAreaDat.h"

// Reads the input as the stored state of a merge area. Checks that what is written back reads the same.
extern "C" int LLVMFuzzerTestOneInput(const uint8_t* data, size_t size) {
    mtp::Json11Utils document;
    if (!document.initWithString({reinterpret_cast<const char*>(data), size}))
        return 0;
    mtp::ModAreaDat area;
    area.initWithJson(document.getJsonForKey("dat"));
    document.setJsonForKey("dat", area.dump2Obj());

    mtp::Json11Utils copy;
    mtp::ModAreaDat same;
    if (!copy.initWithString(document.dumpString()))
        std::abort();
    same.initWithJson(copy.getJsonForKey("dat"));
    if (same.dump2Obj() != area.dump2Obj())
        std::abort();
    return 0;
}
