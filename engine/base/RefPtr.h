#pragma once

#include <cstddef>
#include <utility>

namespace engine {

/// A smart pointer that retains a reference-counted object, or is null. Use it for members that keep an
/// engine object alive; a raw pointer does not own its object.
template <typename T>
class RefPtr {
public:
    RefPtr() = default;
    RefPtr(std::nullptr_t) {}
    RefPtr(T* object) : object_(object) {
        if (object_)
            object_->retain();
    }
    RefPtr(const RefPtr& other) : RefPtr(other.object_) {}
    RefPtr(RefPtr&& other) noexcept : object_(std::exchange(other.object_, nullptr)) {}
    template <typename U>
    RefPtr(const RefPtr<U>& other) : RefPtr(other.get()) {}
    ~RefPtr() {
        if (object_)
            object_->release();
    }

    /// Releases the previous object last, so it is safe to assign something that the previous object owns.
    RefPtr& operator=(RefPtr other) noexcept {
        std::swap(object_, other.object_);
        return *this;
    }

    T* get() const { return object_; }
    T* operator->() const { return object_; }
    T& operator*() const { return *object_; }
    explicit operator bool() const { return object_ != nullptr; }

    friend bool operator==(const RefPtr& a, const RefPtr& b) { return a.object_ == b.object_; }
    friend bool operator==(const RefPtr& a, const T* b) { return a.object_ == b; }

private:
    T* object_ = nullptr;
};

/// Wraps an object created with `new`, taking over its initial reference.
template <typename T>
RefPtr<T> adopt(T* object) {
    RefPtr<T> holder(object);
    if (object)
        object->release();
    return holder;
}

/// Hands a new object to the release pool and returns it. If `initialised` is false, destroys the object and
/// returns null instead.
template <typename T>
T* poolIfInitialised(T* object, bool initialised) {
    if (!initialised) {
        object->release();
        return nullptr;
    }
    object->autorelease();
    return object;
}

/// Creates a T and calls `init(arguments...)` on it. Returns the object, which the release pool owns. If
/// init returns false, destroys the object and returns null. Every `create` function of the engine is
/// built on this.
template <typename T, typename... Arguments>
T* create(Arguments&&... arguments) {
    T* const object = new T();
    return poolIfInitialised(object, object->init(std::forward<Arguments>(arguments)...));
}

/// Works like create(), but calls the given initialiser: `createWith<T>(&T::initWithText, text)`.
template <typename T, typename Init, typename... Arguments>
T* createWith(Init init, Arguments&&... arguments) {
    T* const object = new T();
    return poolIfInitialised(object, (object->*init)(std::forward<Arguments>(arguments)...));
}

}  // namespace engine
