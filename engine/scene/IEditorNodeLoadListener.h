#pragma once

namespace engine {

/// An interface for nodes that need to be notified when the editor scene containing them has
/// finished loading.
class IEditorNodeLoadListener {
public:
    virtual ~IEditorNodeLoadListener() = default;
    virtual void onEditorNodeLoaded() = 0;
};

}  // namespace engine
