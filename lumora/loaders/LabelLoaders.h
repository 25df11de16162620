#pragma once

#include "engine/label/Label.h"
#include "engine_ext/label/LabelPlus.h"
#include "lumora/loaders/PropertyLoader.h"

namespace lumora {

/// Labels that are drawn with a bitmap font.
class LabelBMFontLoader : public LoaderOf<engine::Label> {
public:
    LabelBMFontLoader();
};

/// Labels that are drawn with a font file or a font of the system.
class LabelTTFLoader : public LoaderOf<engine::Label> {
public:
    LabelTTFLoader();
};

class LabelPlusLoader : public LoaderOf<LabelPlus> {
public:
    LabelPlusLoader();

protected:
    // "color_2" and "opacity_2" are those of label 2.
    void onHandlePropTypeColor3(engine::Node* node, engine::Node* parent, const std::string& name,
                                engine::Color3B color, ORVReader* reader) override;
    void onHandlePropTypeByte(engine::Node* node, engine::Node* parent, const std::string& name,
                              uint8_t opacity, ORVReader* reader) override;
};

class OrvLabelLoader : public PropertyLoader {
public:
    OrvLabelLoader();

protected:
    engine::Node* createNode(engine::Node* parent, ORVReader* reader) override;
};

}  // namespace lumora
