#pragma once

#include "engine/actions/ActionInterval.h"

namespace lumora {

/// An instant action that does the same backwards.
class TimelineInstant : public engine::ActionInstant {
public:
    TimelineInstant* clone() const override = 0;
    TimelineInstant* reverse() const override { return clone(); }
};

}  // namespace lumora
