#pragma once

#include <functional>
#include <map>
#include <string>

#include <nlohmann/json_fwd.hpp>

#include "engine/scene/Node.h"

/// The particle systems that JSON files describe. They cannot be made yet.
class PyrelParticleSystem : public engine::Node {
public:
    using ExitCallback = std::function<void(const std::string& file, PyrelParticleSystem* system)>;

    /// Called each time that the system leaves the scene. Replaces the previous callback.
    void setCbOnExit(ExitCallback callback);

    /// The descriptions read so far, by file name.
    static std::map<std::string, nlohmann::json>& s_mapJson;
};

class PyrelParticleSystemQuad : public PyrelParticleSystem {
public:
    /// Null when there is no such description.
    static PyrelParticleSystemQuad* createWithJsonFile(const std::string& file);
};
