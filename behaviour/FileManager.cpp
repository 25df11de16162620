/*
 * Installs each file manager in the workspace over the previous one, so they must be destroyed in
 * reverse order.
 */
#include "behaviour/FileManager.h"

#include "behaviour/Workspace.h"

namespace behaviour {

FileManager::FileManager() : previous_(Workspace::getInstance()->getFileManager()) {
    Workspace::getInstance()->setFileManager(this);
}

FileManager::~FileManager() {
    Workspace::getInstance()->setFileManager(previous_);
}

}  // namespace behaviour
