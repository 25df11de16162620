#pragma once

#include <string>
#include <unordered_map>

#include "engine/base/RefPtr.h"
#include "lumora/bake/OrvAnimationBakeModel.h"

namespace OrvSpineBakeProto {
class OrvAnimationBakeModel;
}

/// Converts baked animations to and from the records of a bake file, whose format OrvSpineBakeProto.proto
/// describes.
class OrvBakeSpineIO {
public:
    using Animations = std::unordered_map<std::string, engine::RefPtr<OrvAnimationBakeModel>>;  ///< by name

    static OrvBakeSpineIO* getInstance();

    /// Replaces the file at `path`, an absolute path, with these animations. Does nothing if there are none.
    /// Logs an error and returns false if the file cannot be written.
    bool write(const std::string& path, const Animations& animations) const;

    /// Fills `model`, which must be new, from a record. Returns false if the record is damaged; the model is
    /// then unusable. A model that was read can be played without further checks.
    bool readAnimationBakeModel(const OrvSpineBakeProto::OrvAnimationBakeModel& record,
                                OrvAnimationBakeModel* model) const;
};
