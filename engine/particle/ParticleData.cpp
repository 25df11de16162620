/*
 * Passes the address of each attribute pointer to allocateArrays(), which aims it at its own
 * stretch of one block; an attribute left out of the list would keep a null pointer.
 */
#include "engine/particle/ParticleData.h"

namespace engine {

void ParticleData::allocate(size_t capacity) {
    allocateArrays(capacity,
                   {&x,           &y,           &startX,          &startY,         &red,         &green,
                    &blue,        &alpha,       &redChange,       &greenChange,    &blueChange,  &alphaChange,
                    &size,        &sizeChange,  &rotation,        &rotationChange, &timeToLive,  &directionX,
                    &directionY,  &radialAccel, &tangentialAccel, &angle,          &angleChange, &radius,
                    &radiusChange});
}

}  // namespace engine
