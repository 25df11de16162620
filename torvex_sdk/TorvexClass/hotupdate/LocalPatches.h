#pragma once

#include <cstdint>
#include <functional>
#include <string>

/// The installed patches and their folders, for the thread of the hot update unless a function names another.
///
/// A patch has a main folder. Each version arrives in a folder of its own, which hides what the main folder
/// has, and is merged into it later. Files that a version removes are set aside in a third folder.
namespace TXHotUpdate {

class DownloadState;
class LocalState;
class PatchUpdateInfo;

/// Corrects the stored paths for a work folder that may have moved since, and drops those that do not lie in
/// it. Drops installed patches of which no folder is left, so that the server offers them again: an imported
/// save replaces the folders, and a run that was on its way then stores its own record beside them.
void correctStoredPaths(const std::string& workFolder, LocalState* state);

/// Merges the versions into the main folders, and takes back what an installation has removed before it was
/// cut short. Removes the files that were set aside for good, and the folders of patches that were withdrawn
/// or have no complete version, but not what other patches have in them. Must happen while the game does not
/// read from any of these folders. A folder that cannot be merged or removed stays as it is.
void organizeLocalPatches(LocalState* state);

/// Takes back what an installation has removed before it failed. Returns "", or the reason why that was not
/// possible.
std::string completeLocalPatches(LocalState* state);

/// Returns whether there is nothing to do for a patch that the server offers: it is installed with the same
/// content, or withdrawn. If that has happened since the start of the game, the patch cannot return before
/// the next start, because the game may still show what lies in its folders.
bool isSettled(const PatchUpdateInfo& patch, const LocalState& state);

/// Drops the settled patches from a run, and with each of them the versions that the server lists before it:
/// they only lead there.
void dropSettledPatches(const LocalState& state, DownloadState* run);

/// Returns a text that differs for any two runs that bring other files or put them elsewhere. It does not
/// depend on the order in which the server lists them.
std::string contentOf(const DownloadState& run);

/// Returns whether the run has more patches than can be installed.
bool areTooMany(const DownloadState& run, const LocalState& state);

/// Puts the folders of installed patches in front of the engine's search paths: of one patch the newest
/// version first, and of several patches the last one. Folders of withdrawn patches are taken off. Sprite
/// sheets that are replaced by that are loaded anew at the next loading screen, or when a scene names them
/// before. Main thread only.
void updateSearchPaths(const LocalState& state);

/// Removes the folders that neither the installed patches nor those of the run use. Versions whose download
/// or installation has failed leave such folders, and are continued there while the server still offers them.
void removeForgottenFolders(const std::string& workFolder, const LocalState& state, const DownloadState& run);

/// Returns where a version can be prepared: in `folder`, or beside it if the game reads from there. That is
/// so when a version returns before the next start of the game.
std::string findUnusedFolder(std::string folder, const LocalState& state);

/// Removes what an earlier attempt has left in the folder of a version, except for the downloads, which are
/// continued. The server may have other assets for the same version by now.
void removeEarlierAttempt(const PatchUpdateInfo& patch);

/// Returns how many bytes commitPatch() will copy for the downloaded patches of a run, because they have a
/// file at several places.
uint64_t countCopies(const DownloadState& run);

/// Installs a downloaded version of a patch. Its folder then holds each asset at its place, and is listed as
/// the newest. Calls `store` when `state` must be stored before files are moved. Returns "", or the reason of
/// the last failure. What the server has described wrongly is left out, but if the disk is full or fails, the
/// installed version stays and the patch has the stage PATCH_COMMIT_ERROR.
std::string commitPatch(const std::string& workFolder, PatchUpdateInfo* patch, LocalState* state,
                        const std::function<bool()>& store);

}  // namespace TXHotUpdate
