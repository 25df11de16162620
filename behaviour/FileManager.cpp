#include "behaviour/FileManager.h"

#include "behaviour/Workspace.h"

namespace behaviour {

FileManager::FileManager() {
    Workspace::getInstance()->setFileManager(this);
}

FileManager::~FileManager() {
    if (Workspace::getInstance()->getFileManager() == this)
        Workspace::getInstance()->setFileManager(nullptr);
}

}  // namespace behaviour
