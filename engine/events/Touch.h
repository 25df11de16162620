#pragma once

#include "engine/base/RefCounted.h"
#include "engine/math/Geometry.h"

namespace engine {

class Node;

/// One finger on the screen. The same object is used from "began" until "ended" or "cancelled" has been
/// delivered. Locations are in world points.
class Touch : public RefCounted {
public:
    explicit Touch(int id) : id_(id) {}

    int getID() const { return id_; }
    Vec2 getLocation() const { return location_; }
    Vec2 getPreviousLocation() const { return previous_; }
    Vec2 getStartLocation() const { return start_; }
    /// Returns true if the touch is on the node's content rectangle. It is never on a node that is scaled to
    /// nothing.
    bool isInside(const Node& node) const;

    /// Sets the current location and keeps the old one as the previous location. The first call sets the
    /// start, previous and current locations alike.
    void setLocation(Vec2 location);

private:
    int id_;
    bool placed_ = false;
    Vec2 start_;
    Vec2 previous_;
    Vec2 location_;
};

}  // namespace engine
