#pragma once

/// Makes the engine's labels get their strings, fonts and Arabic shaping from the localization managers.
void installLocalizationHooks();
