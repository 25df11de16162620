#pragma once

#include <string>

enum class AssertLevel { None = 0, Fatal = 1 };

/// States a precondition. It has no effect, whatever the condition.
inline void TXASSERT(bool /*condition*/, const std::string& /*message*/) {}

/// Guards configuration that the SDK cannot run without. If the condition is false and the level is Fatal, a
/// native dialog shows the message, and its only button ends the process. The call returns at once, so the
/// caller has to cope with the bad value until then.
void TXASSERT(bool condition, const std::string& message, AssertLevel level);
