#pragma once

#include <map>
#include <string>

#include "engine/actions/ActionCompound.h"
#include "engine/base/RefPtr.h"

namespace lumora {

/// Plays the tracks of an animation file in parallel, one for each property that the file animates.
class AnimFileAction : public engine::Spawn {
public:
    using Steps = engine::RefVector<engine::FiniteTimeAction>;

    /// Returns null if there is no track. `tracks` has the steps of each property, and none without steps.
    static AnimFileAction* create(const std::map<std::string, Steps>& tracks);
    bool init(const std::map<std::string, Steps>& tracks);

    /// Stops the tracks of the properties that `newer` animates too. The other tracks go on, and the action
    /// lasts as long as before.
    void giveWayTo(const AnimFileAction& newer);

private:
    std::map<std::string, engine::RefPtr<engine::FiniteTimeAction>> tracks_;
};

}  // namespace lumora
