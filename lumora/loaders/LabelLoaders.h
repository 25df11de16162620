#pragma once

#include "engine/label/Label.h"
#include "engine_ext/label/LabelPlus.h"
#include "engine_ext/label/OrvLabel.h"
#include "lumora/loaders/NodeLoader.h"

namespace lumora {

/// Loads labels that use a bitmap font.
class LabelBMFontLoader : public LoaderOf<engine::Label> {
public:
    LabelBMFontLoader();
};

/// Loads labels that use a TrueType file or a system font.
class LabelTTFLoader : public LoaderOf<engine::Label> {
public:
    LabelTTFLoader();
};

class LabelPlusLoader : public LoaderOf<LabelPlus> {
public:
    LabelPlusLoader();

protected:
    // Names such as "color_2" and "opacity_2" apply to the label with that index.
    void onHandlePropTypeColor3(engine::Node* node, engine::Node* parent, const std::string& name,
                                engine::Color3B color, ORVReader* reader) override;
    void onHandlePropTypeByte(engine::Node* node, engine::Node* parent, const std::string& name,
                              uint8_t opacity, ORVReader* reader) override;
};

class OrvLabelLoader : public LoaderOf<OrvLabel> {
public:
    OrvLabelLoader();
};

}  // namespace lumora
