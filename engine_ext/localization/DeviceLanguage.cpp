/*
 * Queries the Application afresh on each call and keeps no copy of the code.
 */
#include "engine_ext/localization/DeviceLanguage.h"

#include "engine/app/Application.h"

std::string getDeviceLanguageCode() {
    engine::Application* const application = engine::Application::getInstance();
    return application ? application->getCurrentLanguageFullCode() : "";
}
