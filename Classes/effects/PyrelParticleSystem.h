#pragma once

#include <functional>
#include <map>
#include <string>

#include <nlohmann/json_fwd.hpp>

#include "engine/scene/Node.h"

/// A particle system described by a JSON file. Not implemented yet: none can be created.
class PyrelParticleSystem : public engine::Node {
public:
    using ExitCallback = std::function<void(const std::string& file, PyrelParticleSystem* system)>;

    /// Sets the callback that runs each time the system leaves the scene, replacing the previous one.
    void setCbOnExit(ExitCallback callback);

    /// The cache of parsed descriptions, keyed by file name.
    static std::map<std::string, nlohmann::json>& s_mapJson;
};

class PyrelParticleSystemQuad : public PyrelParticleSystem {
public:
    /// Creates a system from the description in `file`, or returns null if there is none. For now it always
    /// logs a message and returns null.
    static PyrelParticleSystemQuad* createWithJsonFile(const std::string& file);
};
