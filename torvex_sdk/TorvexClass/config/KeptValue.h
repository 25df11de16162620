#pragma once

#include <atomic>
#include <mutex>
#include <string>

// Values that the Java side keeps between runs. The cached ones are read once, so a change that is made past
// them is not seen before the next run.

/// A cached number. Any thread may read it; only the main thread changes it.
class KeptInt {
public:
    /// `key` must be a literal. `missing` is the number while none is stored.
    explicit KeptInt(const char* key, int missing = 0) : key_(key), missing_(missing) {}

    int get();
    void set(int value);
    void add(int amount) { set(get() + amount); }

private:
    /// Marks the cache as empty. A stored number that equals it is simply read again each time.
    static constexpr int unread = -1;

    const char* const key_;
    const int missing_;
    std::atomic<int> value_ = unread;
};

/// A cached text, which is empty while none is stored. Any thread may use it.
class KeptText {
public:
    /// `key` must be a literal.
    explicit KeptText(const char* key) : key_(key) {}

    std::string get();
    void set(const std::string& value);

private:
    const char* const key_;
    std::mutex mutex_;  ///< guards value_, and is never held during a call to Java
    std::string value_;
};

/// One number for each level, day or the like, 0 while none is stored. It is not cached.
class KeptIntPerNumber {
public:
    /// `keyPattern` is the key with "{}" in place of the number, and must be a literal.
    explicit KeptIntPerNumber(const char* keyPattern) : keyPattern_(keyPattern) {}

    int get(int number) const;
    void set(int number, int value);
    void add(int number, int amount) { set(number, get(number) + amount); }

private:
    std::string keyOf(int number) const;

    const char* const keyPattern_;
};
