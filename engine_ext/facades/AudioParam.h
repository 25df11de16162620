#pragma once

#include <string>

namespace orvprotocol {

/// A named parameter of an audio event. Scene files specify the name and value; the other fields are for
/// the sound system.
struct AudioParam {
    std::string name;
    float value = 0;
    float second = 0;
    /// 100 when a button triggers the event, and 0 when a timeline does.
    float third = 0;
    std::string texts[3];
};

}  // namespace orvprotocol
