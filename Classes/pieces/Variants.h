#pragma once

#include <initializer_list>
#include <string>

// Most pieces have several versions of an animation, numbered from 1.

/// Returns `prefix` followed by a random number from 1 to `count`.
std::string variantOf(const std::string& prefix, int count);
/// Returns `prefix` followed by a random number from 1 on, each as likely as its weight.
std::string variantOf(const std::string& prefix, std::initializer_list<int> weights);
