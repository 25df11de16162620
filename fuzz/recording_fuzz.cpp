/*
 * Reads the input as a recording after starting a level, and saves it if reading returns 0.
 */
#include "Classes/board/level/CtlUserActRec.h"

extern "C" int LLVMFuzzerTestOneInput(const uint8_t* data, size_t size) {
    CtlUserActRec recorder;
    recorder.levelStart();
    if (recorder.readDataFromString({reinterpret_cast<const char*>(data), size}) == 0)
        recorder.saveFile();
    return 0;
}
