/*
 * Keeps parallel float arrays in one block, where array k starts at k * capacity.
 */
#include "engine/particle/ParticleArrays.h"

namespace engine {

void ParticleArrays::allocateArrays(size_t capacity, std::initializer_list<float**> arrays) {
    values_ = std::vector<float>(capacity * arrays.size());
    capacity_ = capacity;
    float* next = values_.data();
    for (float** const array : arrays) {
        *array = next;
        next += capacity;
    }
}

void ParticleArrays::copyParticle(size_t from, size_t to) {
    // Visits the same slot in each array. Without capacity the block is empty, so the loop ends at
    // once.
    for (size_t array = 0; array < values_.size(); array += capacity_)
        values_[array + to] = values_[array + from];
}

}  // namespace engine
