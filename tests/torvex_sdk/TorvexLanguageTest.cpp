#include "torvex_sdk/TorvexClass/config/TorvexLanguage.h"

#include <gtest/gtest.h>

#include "tests/tools/FakeJavaSide.h"

namespace {

TEST(TorvexLanguageTest, TextsFollowTheDeviceAndAreEnglishWithoutATranslation) {
    FakeJavaSide java;
    EXPECT_EQ(TorvexLanguage::_privacyButton, "Accept");

    java.answer("getCurrentLanguage", std::string("in"));
    TorvexLanguage* const language = TorvexLanguage::getInstance();
    EXPECT_EQ(TorvexLanguage::_privacyLink, "Kebijakan Privasi");
    EXPECT_EQ(TorvexLanguage::_privacyButton, "Terima");

    // The code of newer systems for the same language.
    java.answer("getCurrentLanguage", std::string("id"));
    language->init();
    EXPECT_EQ(TorvexLanguage::_privacyLink, "Kebijakan Privasi");

    java.answer("getCurrentLanguage", std::string("nl"));
    language->init();
    EXPECT_EQ(TorvexLanguage::_privacyLink, "Privacy Policy");
    EXPECT_EQ(TorvexLanguage::_privacyDes,
              "To continue, you need to confirm that you have read and agree to our Privacy Policy");
}

}  // namespace
