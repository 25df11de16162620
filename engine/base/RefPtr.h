#pragma once

#include <cstddef>
#include <utility>

namespace engine {

/// Holds one reference to a counted object, or none. This is how a member keeps an engine object alive;
/// a raw pointer only looks at one.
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

    /// The previous object is released last, so assigning something that it owns is safe.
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

/// Takes over the creator's reference of an object made with `new`.
template <typename T>
RefPtr<T> adopt(T* object) {
    RefPtr<T> holder(object);
    if (object)
        object->release();
    return holder;
}

/// Takes over a fresh object: it is owned by the release pool from now on, or destroyed (null is returned)
/// when it could not be initialised.
template <typename T>
T* poolIfInitialised(T* object, bool initialised) {
    if (!initialised) {
        object->release();
        return nullptr;
    }
    object->autorelease();
    return object;
}

/// Makes a T and runs `init(arguments...)` on it. Returns the object, owned by the release pool, or null
/// (the object destroyed) when init answers false. Every `create` of the engine is built on this.
template <typename T, typename... Arguments>
T* create(Arguments&&... arguments) {
    T* const object = new T();
    return poolIfInitialised(object, object->init(std::forward<Arguments>(arguments)...));
}

/// The same with an initialiser of another name: `createWith<T>(&T::initWithText, text)`.
template <typename T, typename Init, typename... Arguments>
T* createWith(Init init, Arguments&&... arguments) {
    T* const object = new T();
    return poolIfInitialised(object, (object->*init)(std::forward<Arguments>(arguments)...));
}

}  // namespace engine
