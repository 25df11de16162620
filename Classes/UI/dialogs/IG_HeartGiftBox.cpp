/*
 * Looks the box's button up once, when the scene is loaded, and passes the tap callback to it;
 * without a button, registering does nothing.
 */
#include "Classes/UI/dialogs/IG_HeartGiftBox.h"

#include <utility>

#include "Classes/DarvCore/QCoreBtn.h"

void IG_HeartGiftBox::onNodeLoaded(engine::Node* /*node*/, lumora::NodeLoader* /*loader*/) {
    button_ = getMember<QCoreBtn>("btnOpenGift");
}

bool IG_HeartGiftBox::canBeTapped() const {
    return button_ != nullptr;
}

void IG_HeartGiftBox::registerCallBack(std::function<void(QCoreBtn*, int)> callback) {
    if (button_)
        button_->_cbOnClick = std::move(callback);
}
