#pragma once

#include "engine/actions/ActionInterval.h"

namespace lumora {

/// An instant action whose reverse is a copy of itself.
class TimelineInstant : public engine::ActionInstant {
public:
    TimelineInstant* clone() const override = 0;
    TimelineInstant* reverse() const override { return clone(); }
};

}  // namespace lumora
