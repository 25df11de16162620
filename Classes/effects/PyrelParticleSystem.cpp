/*
 * Keeps the cache of parsed descriptions; setting a callback or creating a system only logs.
 */
#include "Classes/effects/PyrelParticleSystem.h"

#include <nlohmann/json.hpp>

#include "engine/base/Log.h"

// Never freed, so the map stays usable while other static objects are destroyed.
std::map<std::string, nlohmann::json>& PyrelParticleSystem::s_mapJson =
    *new std::map<std::string, nlohmann::json>();

void PyrelParticleSystem::setCbOnExit(ExitCallback) {
    engine::log("PyrelParticleSystem: these particles are not there yet, so none can leave");
}

PyrelParticleSystemQuad* PyrelParticleSystemQuad::createWithJsonFile(const std::string& file) {
    engine::log("PyrelParticleSystem: no particles yet for %s", file.c_str());
    return nullptr;
}
