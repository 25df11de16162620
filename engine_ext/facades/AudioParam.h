#pragma once

#include <string>

namespace orvprotocol {

/// One named parameter of an audio event. Scene files give name and value; the rest belongs to the sound
/// system.
struct AudioParam {
    std::string name;
    float value = 0;
    float second = 0;
    /// 100 from a button's event, 0 from a timeline's.
    float third = 0;
    std::string texts[3];
};

}  // namespace orvprotocol
