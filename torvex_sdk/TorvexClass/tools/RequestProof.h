#pragma once

#include <string>

/// Returns the proof by which a server knows that a request comes from the SDK: a digest of the user and the
/// time that the request names, and of three letters that only the two sides know.
std::string makeRequestProof(std::string letters, const std::string& userId, const std::string& time);
