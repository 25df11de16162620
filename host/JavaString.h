#pragma once

#include <jni.h>

#include <string>

/// Owns a Java string for the duration of a call, on the thread that creates it.
class JavaString {
public:
    /// Creates the string. Malformed UTF-8 sequences are replaced with U+FFFD.
    explicit JavaString(const std::string& utf8);
    ~JavaString();
    JavaString(const JavaString&) = delete;
    JavaString& operator=(const JavaString&) = delete;

    jstring get() const { return text_; }

private:
    jstring text_;
};
