#pragma once

#include <string>

/// The texts of a prompt for consent to the privacy policy. They are English until the instance is created,
/// and then stay in the language that the device had at that time.
class TorvexLanguage {
public:
    static TorvexLanguage* getInstance();

    /// Sets the texts to the device's language.
    void init();

    static std::string _privacyDes;     ///< what the player agrees to
    static std::string _privacyLink;    ///< the label of the link to the policy
    static std::string _privacyButton;  ///< the label of the button that accepts

private:
    TorvexLanguage() = default;
};
