/*
 * Checks when reference-counted objects die under the pool, the smart pointer, the list and the
 * map. Test objects append a letter to the shared string `destroyed` as they die, so its text
 * gives both the number and the order of deaths. The fixture empties it before each of its tests,
 * since objects that outlive a test's last check still write to it.
 */
#include "engine/base/RefCounted.h"

#include <gtest/gtest.h>

#include <string>

#include "engine/base/RefMap.h"
#include "engine/base/RefPtr.h"
#include "engine/base/RefVector.h"
#include "engine/base/ReleasePool.h"

namespace engine {
namespace {

std::string destroyed;

/// Records its name when it is destroyed, and then autoreleases `heir` if it has one.
class Named : public RefCounted {
public:
    explicit Named(char name, Named* heir = nullptr) : name_(name), heir_(heir) {}
    ~Named() override {
        destroyed += name_;
        if (heir_)
            heir_->autorelease();
    }

private:
    char name_;
    Named* heir_;
};

class RefCountedTest : public testing::Test {
protected:
    void SetUp() override { destroyed.clear(); }
};

TEST_F(RefCountedTest, PoolDropsInOrderOfAddingAndTakesWhatIsAddedMeanwhile) {
    (new Named('a', new Named('c')))->autorelease();
    (new Named('b'))->autorelease();
    EXPECT_EQ(destroyed, "");
    ReleasePool::instance().drain();
    // 'c' joins the pool only while 'a' dies, yet the same drain releases it, behind 'b', which
    // was already waiting.
    EXPECT_EQ(destroyed, "abc");
}

TEST_F(RefCountedTest, PoolLeavesWhatFoundAnOwner) {
    Named* object = new Named('a');
    object->autorelease();
    RefPtr<Named> owner = object;
    ReleasePool::instance().drain();
    // One reference from `new` and one from `owner` make two; the drain gives back the first.
    EXPECT_EQ(object->getReferenceCount(), 1u);
    owner = nullptr;
    EXPECT_EQ(destroyed, "a");
}

TEST_F(RefCountedTest, ListHoldsEachEntryAndItsCopyHoldsItsOwn) {
    RefVector<Named> list;
    for (const char name : {'a', 'b', 'c'})
        list.pushBack(adopt(new Named(name)).get());
    RefVector<Named> copy = list;
    list.eraseAt(1);
    list.clear();
    EXPECT_EQ(destroyed, "");
    // Emptying `list` left one reference to each object, so this removal ends 'c'.
    copy.eraseObject(copy.at(2));
    EXPECT_EQ(destroyed, "c");
    copy.clear();
    EXPECT_EQ(destroyed, "cab");
}

/// Iterates, in its destructor, over the list that held it, as a removed child may do with its siblings.
class Member : public RefCounted {
public:
    explicit Member(RefVector<Member>* list) : list_(list) {}
    ~Member() override {
        for (Member* other : *list_)
            destroyed += other ? 'o' : '?';
    }

private:
    RefVector<Member>* list_;
};

TEST_F(RefCountedTest, ListIsWholeWhenAnEntryDies) {
    RefVector<Member> list;
    for (int i = 0; i < 3; ++i)
        list.pushBack(adopt(new Member(&list)).get());
    // The entry must leave the list before its release: its destructor then finds just the two
    // others.
    list.eraseAt(0);
    EXPECT_EQ(destroyed, "oo");
    // Each member dies facing an already empty list, so nothing is appended.
    list.clear();
    EXPECT_EQ(destroyed, "oo");
}

TEST_F(RefCountedTest, MapReleasesWhatIsOverwrittenAndWalksInOrderOfKeys) {
    RefMap<Named> map;
    map.insert("2", adopt(new Named('a')).get());
    map.insert("10", adopt(new Named('b')).get());
    map.insert("2", adopt(new Named('c')).get());
    EXPECT_EQ(destroyed, "a");
    // Keys compare as text, so "10" comes before "2".
    EXPECT_EQ(map.begin()->first, "10");
    EXPECT_EQ(map.at("3"), nullptr);
    map.erase("10");
    EXPECT_EQ(destroyed, "ab");
}

/// Retains itself in its destructor: temporarily, or permanently if there is a `keeper`.
class Dying : public RefCounted {
public:
    explicit Dying(RefPtr<Dying>* keeper = nullptr) : keeper_(keeper) {}
    ~Dying() override {
        destroyed += 'd';
        // Raises the count from zero and drops it back, which must not start a second destruction.
        const RefPtr<Dying> self(this);
        if (keeper_)
            *keeper_ = self;
    }

private:
    RefPtr<Dying>* keeper_;
};

TEST_F(RefCountedTest, DyingObjectMayBeHeldOnceMore) {
    (new Dying())->release();
    EXPECT_EQ(destroyed, "d");
}

#ifndef NDEBUG
TEST(RefCountedDeathTest, KeepingADyingObjectIsCaught) {
    // Filled only in the child process of the death test, so it stays empty here.
    RefPtr<Dying> keeper;
    EXPECT_DEATH((new Dying(&keeper))->release(), "still holds it");
}
#endif

}  // namespace
}  // namespace engine
