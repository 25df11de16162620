/*
 * Checks that a weak pointer adds no reference, turns null together with its copies when its
 * object goes, and is not fooled by a reused address.
 */
#include "engine/base/WeakPtr.h"

#include <gtest/gtest.h>

#include <functional>
#include <optional>

#include "engine/base/RefCounted.h"
#include "engine/base/RefPtr.h"

namespace engine {
namespace {

struct Counted : RefCounted {
    ~Counted() override {
        if (onDestroy)
            onDestroy();
    }
    std::function<void()> onDestroy;
};

TEST(WeakPtrTest, FollowsItsObjectWithoutOwningIt) {
    RefPtr<Counted> object = adopt(new Counted());
    const WeakPtr<Counted> weak = object.get();
    const WeakPtr<Counted> copy = weak;
    EXPECT_EQ(copy, object.get());
    EXPECT_EQ(weak->getReferenceCount(), 1u);

    object = nullptr;
    EXPECT_EQ(weak.get(), nullptr);
    EXPECT_EQ(copy, WeakPtr<Counted>());
}

TEST(WeakPtrTest, DoesNotTakeANewObjectAtTheSameAddressForItsOwn) {
    std::optional<Trackable> place;
    const WeakPtr<Trackable> first = &place.emplace();
    // emplace() destroys the first object and builds the second in the same storage, so the
    // address alone cannot tell them apart.
    const WeakPtr<Trackable> second = &place.emplace();
    EXPECT_FALSE(first);
    EXPECT_TRUE(second);
}

TEST(WeakPtrTest, IsNullBeforeTheDestructorRuns) {
    auto* const object = new Counted();
    const WeakPtr<Counted> weak = object;
    WeakPtr<Counted> madeTooLate;
    // Runs inside the destructor, after release() has dropped the one reference. The weak pointer
    // is null by then, and one made from the dying object must end up null too.
    object->onDestroy = [&] {
        EXPECT_FALSE(weak);
        madeTooLate = object;
    };
    object->release();
    EXPECT_FALSE(madeTooLate);
}

}  // namespace
}  // namespace engine
