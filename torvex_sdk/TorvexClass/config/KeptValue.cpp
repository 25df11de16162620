#include "torvex_sdk/TorvexClass/config/KeptValue.h"

#include <fmt/format.h>

#include "torvex_sdk/TorvexClass/java/TorvexPlatform.h"

int KeptInt::get() {
    int value = value_;
    if (value == unread) {
        const int stored = TorvexPlatform::getIntForKey(key_, missing_);
        // If the main thread has set a number meanwhile, that is the newer one, and `value` becomes it.
        if (value_.compare_exchange_strong(value, stored))
            value = stored;
    }
    return value;
}

void KeptInt::set(int value) {
    value_ = value;
    TorvexPlatform::setIntForKey(key_, value);
}

std::string KeptText::get() {
    {
        const std::lock_guard lock(mutex_);
        if (!value_.empty())
            return value_;
    }
    const std::string stored = TorvexPlatform::getStringForKey(key_);
    const std::lock_guard lock(mutex_);
    if (value_.empty())
        value_ = stored;
    return value_;
}

void KeptText::set(const std::string& value) {
    {
        const std::lock_guard lock(mutex_);
        value_ = value;
    }
    TorvexPlatform::setStringForKey(key_, value);
}

int KeptIntPerNumber::get(int number) const {
    return TorvexPlatform::getIntForKey(keyOf(number), 0);
}

void KeptIntPerNumber::set(int number, int value) {
    TorvexPlatform::setIntForKey(keyOf(number), value);
}

std::string KeptIntPerNumber::keyOf(int number) const {
    return fmt::format(fmt::runtime(keyPattern_), number);
}
