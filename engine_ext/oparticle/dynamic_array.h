#pragma once

#include <algorithm>
#include <cassert>
#include <cstddef>
#include <initializer_list>
#include <vector>

namespace OPX {

/// An array that grows and never gives memory back. It can also show elements in the caller's memory, until
/// it needs more room than there is.
template <typename T>
class dynamic_array {
public:
    using value_type = T;
    using const_iterator = const T*;

    dynamic_array() = default;
    dynamic_array(std::initializer_list<T> elements) : owned_(elements) {
        show(owned_.data(), owned_.size());
    }
    /// A copy has its own memory.
    dynamic_array(const dynamic_array& other) { *this = other; }
    dynamic_array& operator=(const dynamic_array& other) {
        if (this != &other) {
            owned_.assign(other.begin(), other.end());
            show(owned_.data(), owned_.size());
        }
        return *this;
    }

    size_t size() const { return size_; }
    /// Changes the number of elements. New ones may have any value.
    void resize(size_t count) {
        if (count > capacity_) {
            if (data_ != owned_.data())
                owned_.assign(begin(), end());
            owned_.resize(count);
            show(owned_.data(), count);
        }
        size_ = count;
    }
    void assign(size_t count, T value) {
        resize(count);
        std::fill(begin(), end(), value);
    }
    /// Shows the `count` elements at `data`, which must live as long as the array uses them, and frees the
    /// array's own memory.
    void assign_external(T* data, size_t count) {
        owned_ = std::vector<T>();
        show(data, count);
    }

    T* data() { return data_; }
    const T* data() const { return data_; }
    T* begin() { return data_; }
    T* end() { return data_ + size_; }
    const T* begin() const { return data_; }
    const T* end() const { return data_ + size_; }
    T& operator[](size_t i) {
        assert(i < size_);
        return data_[i];
    }
    const T& operator[](size_t i) const {
        assert(i < size_);
        return data_[i];
    }

private:
    void show(T* data, size_t count) {
        data_ = data;
        size_ = capacity_ = count;
    }

    std::vector<T> owned_;
    T* data_ = nullptr;
    size_t size_ = 0;
    size_t capacity_ = 0;
};

}  // namespace OPX
