#pragma once

namespace ad {

/// Reports what each ad was worth. It is not implemented yet.
class AdWorthLogSender {
public:
    static AdWorthLogSender* getInstance() {
        static auto* const instance = new AdWorthLogSender();
        return instance;
    }

    void onAppPause() {}
    void onAppResume() {}

private:
    AdWorthLogSender() = default;
};

}  // namespace ad
