#pragma once

/// Connects this library to the engine: settings and writable folders use the storage spaces, labels use the
/// localization managers and merged fonts, and sprites can load the scene editor's materials.
///
/// The application calls this once, at the very start of its launch, when the platform's writable folder is
/// known. The storage spaces are opened the first time a setting or path is requested. If they cannot be
/// opened, settings are kept in memory and files are written to the platform's folder.
void installEngineHooks();
