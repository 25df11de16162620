/*
 * Converts text to UTF-16 for NewString, because JNI's own UTF-8 functions expect a modified form
 * that encodes characters such as emoji differently.
 */
#include "host/JavaString.h"

#include <utf8cpp/utf8.h>

#include "host/JavaMachine.h"

JavaString::JavaString(const std::string& utf8) {
    // The repair comes first because utf8to16 throws on malformed input.
    const std::u16string units = utf8::utf8to16(utf8::replace_invalid(utf8));
    text_ = JavaMachine::environment()->NewString(reinterpret_cast<const jchar*>(units.data()),
                                                  static_cast<jsize>(units.size()));
}

JavaString::~JavaString() {
    // Local references belong to one thread, so the object must be destroyed where it was created.
    JavaMachine::environment()->DeleteLocalRef(text_);
}
