// Part of every program that is built with the sanitizers, so that it behaves the same however it is started.

/// The address sanitizer's settings before those of ASAN_OPTIONS.
///
/// intercept_tls_get_addr: clang 14 guesses the bounds of the thread-local block of a library loaded at run
/// time, here the GL driver. When such a block happens to start 16 bytes into a page the guess is wrong, and
/// the leak check crashes ("Tracer caught signal 11"); the length of the checkout's path is enough to decide
/// that. The check does not need the guess: it scans all that the dynamic linker has allocated anyway.
extern "C" const char* __asan_default_options() {
    return "intercept_tls_get_addr=0";
}

/// The undefined-behaviour sanitizer's settings before those of UBSAN_OPTIONS.
extern "C" const char* __ubsan_default_options() {
    return "print_stacktrace=1";
}
