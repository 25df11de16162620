#include "torvex_sdk/TorvexClass/conversions/UnityEventManager.h"

UnityEventManager* UnityEventManager::GetUnityEventManager() {
    static auto* const instance = new UnityEventManager();
    return instance;
}

UnityEventManager::UnityEventManager() = default;
void UnityEventManager::SaveActData(const std::string&, const std::string&, const std::string&) {}
void UnityEventManager::SendSessionEventByAuto() {}
void UnityEventManager::scanUnityEventLogSend() {}
void UnityEventManager::UnityPurchaseEventCountEcpm(float) {}
void UnityEventManager::scanUnityEventRevenue() {}
