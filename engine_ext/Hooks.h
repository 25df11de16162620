#pragma once

/// Puts the storage spaces behind the engine's settings and writable folders, the localization managers
/// behind its labels, and the editor's materials behind its sprites. The application calls it once, first
/// thing at its start, when the platform's writable folder is known. The spaces open with the first setting
/// or path that is asked for; when they cannot, settings live in memory and files go to the platform's
/// folder.
void installEngineHooks();
