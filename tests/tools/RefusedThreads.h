#pragma once

#include <pthread.h>

#include <cstddef>
#include <cstdint>

/// Makes the system refuse to start threads while it lives, as one that is short of memory may do.
class RefusedThreads {
public:
    RefusedThreads() {
        pthread_getattr_default_np(&usual_);
        pthread_attr_t greedy;
        pthread_attr_init(&greedy);
        // No address space has room for such a stack.
        pthread_attr_setstacksize(&greedy, SIZE_MAX / 4);
        pthread_setattr_default_np(&greedy);
        pthread_attr_destroy(&greedy);
    }
    ~RefusedThreads() {
        pthread_setattr_default_np(&usual_);
        pthread_attr_destroy(&usual_);
    }
    RefusedThreads(const RefusedThreads&) = delete;
    RefusedThreads& operator=(const RefusedThreads&) = delete;

private:
    pthread_attr_t usual_ = {};
};
