/*
 * Connects what the settings dialogs share: the two audio switches, the close button and the back
 * key.
 */
#include "Classes/UI/dialogs/SettingsDialog.h"

#include "Classes/UI/dialogs/MySwitchBtn.h"

void SettingsDialog::onNodeLoaded(engine::Node* /*node*/, lumora::NodeLoader* /*loader*/) {
    for (const auto& [name, isMusic] :
         {std::pair("btnSwitchMusic", true), std::pair("btnSwitchSound", false)}) {
        if (auto* const button = getMember<MySwitchBtn>(name)) {
            // The switch picks its first timeline by this when it enters, such as "init_music_on".
            button->setMusic(isMusic);
            button->_cbOnClick = [](QCoreBtn* clicked, int /*tag*/) { clicked->ResetButton(); };
        }
    }
    onClick("btnClose", [this] { close(); });
    onBackKey([this] { close(); });
}
