#pragma once

#include <map>
#include <string>
#include <vector>

#include "engine/label/LocalizationRecords.h"
#include "engine/math/Color.h"
#include "engine_ext/facades/AudioParam.h"
#include "engine_ext/label/STLabelConfig.h"
#include "engine_ext/oparticle/StoredData.h"
#include "lumora/reader/Binding.h"

/// The decoded forms of scene property values, which node loaders apply to nodes.
namespace lumora {

struct ValueAndVariance {
    float value = 0;
    float variance = 0;
};

struct ColorAndVariance {
    engine::Color4F color;
    engine::Color4F variance;
};

struct Flip {
    bool x = false;
    bool y = false;
};

/// A handler and the object to call it on. The target is not retained.
struct BlockData {
    MenuItemSelector selector = nullptr;
    engine::RefCounted* target = nullptr;
};

struct BlockControlData {
    ControlSelector selector = nullptr;
    engine::RefCounted* target = nullptr;
    /// A bit set of control events.
    int controlEvents = 0;
};

/// A handler that the widget's own loader resolves by name.
struct CallbacksData {
    std::string name;
    engine::RefCounted* target = nullptr;
};

/// One image of a frame set: a file path or a sprite frame name.
struct FramePath {
    enum class ResourceType { File = 0, SpriteFrame = 1 };

    std::string path;
    ResourceType resourceType = ResourceType::File;
    /// The sprite sheet that has the frame, if it is known.
    std::string sheet = {};
};

struct MaterialBall {
    std::string path;
    std::map<std::string, float> params;
};

/// An audio event of a sound bank.
struct WiseEventData {
    std::string bankFile;
    std::string eventName;
    std::vector<orvprotocol::AudioParam> params;
    bool flag = false;
};

struct VideoConfigData {
    std::string file;
    bool keepAspectRatio = false;
    bool loop = false;
};

}  // namespace lumora
