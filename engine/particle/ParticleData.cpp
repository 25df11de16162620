#include "engine/particle/ParticleData.h"

#include <iterator>

namespace engine {

void ParticleData::allocate(size_t capacity) {
    float** const arrays[] = {
        &x,           &y,           &startX,          &startY,         &red,         &green,
        &blue,        &alpha,       &redChange,       &greenChange,    &blueChange,  &alphaChange,
        &size,        &sizeChange,  &rotation,        &rotationChange, &timeToLive,  &directionX,
        &directionY,  &radialAccel, &tangentialAccel, &angle,          &angleChange, &radius,
        &radiusChange};

    capacity_ = capacity;
    values_.assign(capacity * std::size(arrays), 0);
    for (size_t i = 0; i < std::size(arrays); i++)
        *arrays[i] = values_.data() + i * capacity;
}

void ParticleData::copyParticle(size_t from, size_t to) {
    for (size_t array = 0; array < values_.size(); array += capacity_)
        values_[array + to] = values_[array + from];
}

}  // namespace engine
