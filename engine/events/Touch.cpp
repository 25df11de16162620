#include "engine/events/Touch.h"

namespace engine {

void Touch::setLocation(Vec2 location) {
    if (!placed_)
        start_ = location_ = location;
    placed_ = true;
    previous_ = location_;
    location_ = location;
}

}  // namespace engine
