#pragma once

#include "engine/actions/ActionInterval.h"
#include "engine/base/RefPtr.h"

namespace lumora {

/// Nodes that are no controls stay unchanged.
void setControlEnabled(engine::Node* node, bool enabled);
/// Nodes that are no sprites stay unchanged.
void setMaterialEnabled(engine::Node* node, bool enabled);

/// Switches something of a node on or off; backwards it does the opposite.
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
