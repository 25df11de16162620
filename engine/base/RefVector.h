#pragma once

#include <algorithm>
#include <cstddef>
#include <vector>

#include "engine/base/RefPtr.h"

namespace engine {

/// A vector that retains its objects. A copy of the vector retains them too. Iteration yields raw pointers.
template <typename T>
class RefVector {
public:
    class Iterator {
    public:
        using iterator_category = std::forward_iterator_tag;
        using value_type = T*;
        using difference_type = std::ptrdiff_t;
        using pointer = T**;
        using reference = T*;

        explicit Iterator(const RefPtr<T>* position) : position_(position) {}
        T* operator*() const { return position_->get(); }
        Iterator& operator++() {
            ++position_;
            return *this;
        }
        friend bool operator==(Iterator a, Iterator b) { return a.position_ == b.position_; }

    private:
        const RefPtr<T>* position_;
    };

    Iterator begin() const { return Iterator(items_.data()); }
    Iterator end() const { return Iterator(items_.data() + items_.size()); }

    bool empty() const { return items_.empty(); }
    size_t size() const { return items_.size(); }
    T* at(size_t index) const { return items_.at(index).get(); }
    T* front() const { return items_.front().get(); }
    T* back() const { return items_.back().get(); }

    /// Returns the index of the first occurrence of `object`, or -1 if there is none.
    ptrdiff_t indexOf(const T* object) const {
        const auto found = std::find(items_.begin(), items_.end(), object);
        return found == items_.end() ? -1 : found - items_.begin();
    }
    bool contains(const T* object) const { return indexOf(object) >= 0; }

    void reserve(size_t count) { items_.reserve(count); }
    void pushBack(T* object) { items_.emplace_back(object); }
    void insert(size_t index, T* object) { items_.insert(items_.begin() + index, RefPtr<T>(object)); }
    void popBack() { items_.pop_back(); }
    /// Removes the entry and then releases its object, so the object's destructor may safely
    /// access the vector.
    void eraseAt(size_t index) {
        const RefPtr<T> removed = std::move(items_[index]);
        items_.erase(items_.begin() + index);
    }

    /// Removes the first occurrence of `object`. Does nothing if there is none.
    void eraseObject(const T* object) {
        if (const ptrdiff_t index = indexOf(object); index >= 0)
            eraseAt(static_cast<size_t>(index));
    }

    /// Empties the vector and then releases the objects, so their destructors may safely access the vector.
    void clear() { std::vector<RefPtr<T>>().swap(items_); }

    /// Sorts in place. Objects that compare equal keep their order.
    template <typename Less>
    void stableSort(Less less) {
        std::stable_sort(items_.begin(), items_.end(),
                         [&](const RefPtr<T>& a, const RefPtr<T>& b) { return less(a.get(), b.get()); });
    }

private:
    std::vector<RefPtr<T>> items_;
};

}  // namespace engine
