#pragma once

#include <set>
#include <string>

#include "tests/tools/LogCapture.h"
#include "tests/tools/TestAssets.h"

/// Lets the code under test find the sample content, with the sprite sheets loaded as the first screen leaves
/// them. A file that the test writes into this folder hides the sample file of the same name.
class SampleContent : public TestAssets {
public:
    SampleContent();

    /// Returns the folder that the sample files lie in.
    static std::string sampleFolder();

    /// Returns the different lines of the log that tell of a missing file, frame, member, timeline or
    /// animation.
    static std::set<std::string> findMissing(const LogCapture& log);
};
