#pragma once

namespace engine {

/// A node that wants to know when the editor's scene around it is complete.
class IEditorNodeLoadListener {
public:
    virtual ~IEditorNodeLoadListener() = default;
    virtual void onEditorNodeLoaded() = 0;
};

}  // namespace engine
