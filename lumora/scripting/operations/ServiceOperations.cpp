#include "engine_ext/facades/OrvAd.h"
#include "engine_ext/facades/OrvAudio.h"
#include "lumora/scripting/operations/OperationFamilies.h"

/// Operations on what the app around the game provides: sounds and ads.
namespace lumora {

using orvprotocol::OrvAd;
using orvprotocol::OrvAudio;

OperationFamily getServiceOperations() {
    OperationFamily family;
    family.steps = {
        {"playWiseSound",
         [](const TemporaryText& bank, const TemporaryText& event) {
             OrvAudio::getInstance()->playAudio(bank, event);
         }},
    };
    family.values = {
        {"rewardVideoIsLoad",
         [](const std::string& placement) { return OrvAd::getInstance()->hasVideo(placement); }},
    };
    return family;
}

}  // namespace lumora
