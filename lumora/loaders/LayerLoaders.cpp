/*
 * Adds the properties of special layers to those of their base loaders. The colour and gradient
 * loaders extend LayerLoader, whose constructor runs first and registers the input switches, while
 * the safe-area loader does not build on it.
 */
#include "lumora/loaders/LayerLoaders.h"

#include "lumora/loaders/PropertyTable.h"

namespace lumora {

using namespace kind;
using engine::LayerColor;
using engine::LayerGradient;

LayerColorLoader::LayerColorLoader() {
    static const PropertiesOf<LayerColor> properties{
        {blendFunc, "blendFunc", &LayerColor::setBlendFunc},
    };
    use(properties);
}

LayerGradientLoader::LayerGradientLoader() {
    static const PropertiesOf<LayerGradient> properties{
        {color3, "startColor", &LayerGradient::setStartColor},
        {color3, "endColor", &LayerGradient::setEndColor},
        {byte, "startOpacity", &LayerGradient::setStartOpacity},
        {byte, "endOpacity", &LayerGradient::setEndOpacity},
        {point, "vector", &LayerGradient::setVector},
        {blendFunc, "blendFunc", &LayerGradient::setBlendFunc},
    };
    use(properties);
}

OrvSafeAreaLayerLoader::OrvSafeAreaLayerLoader() {
    // These entries do their work by being present: they catch the stored position and size, which
    // would otherwise compete with the layer's own layout.
    static const PropertiesOf<OrvSafeAreaLayer> properties{
        {position, "position", ignored},
        {size, "contentSize", ignored},
    };
    use(properties);
}

}  // namespace lumora
