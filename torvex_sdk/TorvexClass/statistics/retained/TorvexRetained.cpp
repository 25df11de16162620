#include "torvex_sdk/TorvexClass/statistics/retained/TorvexRetained.h"

TorvexRetained* TorvexRetained::getInstance() {
    static auto* const instance = new TorvexRetained();
    return instance;
}
void TorvexRetained::init() {}
void TorvexRetained::applicationOnResume() {}
void TorvexRetained::applicationOnPause() {}
void TorvexRetained::resetSendDay() {}
void TorvexRetained::handSendRequest() {}
void TorvexRetained::setLevelType(int) {}
void TorvexRetained::setIntSpare(int, int) {}
void TorvexRetained::setStringSpare(int, const std::string&) {}
int TorvexRetained::getIntSpare(int) const {
    return 0;
}
