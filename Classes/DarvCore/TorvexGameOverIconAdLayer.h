#pragma once

#include "Classes/DarvCore/QCoreLayer.h"

/// The strip of house ads under the win and lose dialogs. House ads are not implemented yet, so it stays
/// empty. It must leave the back key to the dialog that holds it.
class TorvexGameOverIconAdLayer : public QCoreLayer {};

class TorvexGameOverIconAdLayerLoader : public SceneClassLoader<TorvexGameOverIconAdLayer> {};
