#pragma once

#include <cstddef>
#include <initializer_list>
#include <vector>

namespace engine {

/// The storage of parallel arrays with one number for each particle. Subclasses name the arrays.
class ParticleArrays {
public:
    size_t getCapacity() const { return capacity_; }
    void copyParticle(size_t from, size_t to);

protected:
    /// Points each of `arrays` at zeroed storage for `capacity` particles. The previous storage is freed only
    /// once the new one exists.
    void allocateArrays(size_t capacity, std::initializer_list<float**> arrays);

private:
    size_t capacity_ = 0;
    // All the arrays, back to back.
    std::vector<float> values_;
};

}  // namespace engine
