#pragma once

/// Has the engine's labels take their texts, fonts and Arabic letter forms from the localization managers.
void installLocalizationHooks();
