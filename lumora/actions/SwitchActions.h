#pragma once

#include "engine/actions/ActionInterval.h"
#include "engine/base/RefPtr.h"

namespace lumora {

/// Enables or disables a Control. Does nothing on other nodes.
void setControlEnabled(engine::Node* node, bool enabled);
/// Enables or disables the material of a Sprite. Does nothing on other nodes.
void setMaterialEnabled(engine::Node* node, bool enabled);

/// Turns a boolean property of a node on or off. The reversed action sets the opposite value.
template <void (*set)(engine::Node*, bool), bool on>
class SwitchAction : public engine::ActionInstant {
public:
    static SwitchAction* create() { return engine::create<SwitchAction>(); }
    bool init() { return true; }
    SwitchAction* clone() const override { return create(); }
    engine::ActionInstant* reverse() const override { return SwitchAction<set, !on>::create(); }
    void update(float) override { set(target_, on); }
};

using Enable = SwitchAction<setControlEnabled, true>;
using Disable = SwitchAction<setControlEnabled, false>;
using EnableMaterial = SwitchAction<setMaterialEnabled, true>;
using DisableMaterial = SwitchAction<setMaterialEnabled, false>;

}  // namespace lumora
