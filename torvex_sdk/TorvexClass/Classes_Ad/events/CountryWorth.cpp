/*
 * Looks up a fixed value for a country code in a table built into the code, with no state but that
 * table, so the result depends on the code alone.
 */
#include "torvex_sdk/TorvexClass/Classes_Ad/events/CountryWorth.h"

#include <map>
#include <string_view>

namespace ad::event {

float getCountryWorth(const std::string& country) {
    // The map is built on the first call and then kept. Its keys are views, which works because
    // they point to string literals that live as long as the program; a key made from a temporary
    // string would dangle. The map sorts by key, so the order of the entries here has no effect.
    static const std::map<std::string_view, float> worths = {
        {"JP", 1.35f}, {"US", 1.2f},  {"CH", 1.05f}, {"AU", 1.02f}, {"CA", 0.96f}, {"DE", 0.81f},
        {"AT", 0.81f}, {"GB", 0.77f}, {"HK", 0.75f}, {"NZ", 0.72f}, {"NO", 0.67f}, {"SG", 0.63f},
        {"DK", 0.61f}, {"KR", 0.6f},  {"SE", 0.56f}, {"FR", 0.54f}, {"BE", 0.47f}, {"TW", 0.46f},
        {"ZA", 0.46f}, {"NL", 0.43f}, {"IL", 0.4f},  {"FI", 0.37f}, {"ES", 0.36f}, {"CZ", 0.34f},
        {"IT", 0.33f}, {"PL", 0.32f}, {"MO", 0.3f},  {"IE", 0.29f}, {"LU", 0.29f}, {"AE", 0.29f},
        {"SK", 0.27f}, {"PR", 0.26f}, {"MT", 0.25f}, {"PT", 0.25f}, {"MY", 0.23f}, {"KW", 0.22f},
        {"GR", 0.21f}, {"HU", 0.19f}, {"ID", 0.18f}, {"RU", 0.18f}, {"PA", 0.17f}, {"TH", 0.17f},
        {"SA", 0.17f}, {"SI", 0.16f}, {"LV", 0.16f}, {"MX", 0.16f}, {"EE", 0.16f}, {"UY", 0.15f},
        {"CY", 0.15f}, {"AR", 0.15f}, {"CL", 0.15f}, {"QA", 0.15f}, {"CR", 0.14f}, {"BR", 0.13f},
        {"RO", 0.13f}, {"BG", 0.13f}, {"CO", 0.12f}, {"PH", 0.12f}, {"LT", 0.12f}, {"OM", 0.12f},
        {"PE", 0.12f}, {"BH", 0.11f}, {"TR", 0.1f},  {"NG", 0.1f},  {"PY", 0.09f}, {"IN", 0.08f},
        {"GT", 0.08f}, {"KE", 0.08f}, {"GH", 0.08f}, {"VN", 0.08f}, {"MM", 0.07f}, {"GE", 0.07f},
        {"EC", 0.07f}, {"JO", 0.06f}, {"DO", 0.06f}, {"ET", 0.06f}, {"LK", 0.06f}, {"MA", 0.06f},
        {"LB", 0.06f}, {"UA", 0.06f}, {"UZ", 0.06f}, {"SV", 0.06f}, {"MD", 0.06f}, {"KZ", 0.05f},
        {"AM", 0.05f}, {"PK", 0.05f}, {"BY", 0.05f}, {"HN", 0.05f}, {"BD", 0.05f}, {"EG", 0.05f},
        {"BO", 0.05f}, {"DZ", 0.04f}, {"AZ", 0.04f}, {"KH", 0.04f}, {"VE", 0.04f}, {"IQ", 0.04f},
        {"KG", 0.04f}, {"TN", 0.03f}};
    // The comparison is exact and respects case: "US" gives 1.2, while "us" is not found and gives
    // 0.
    const auto found = worths.find(country);
    return found != worths.end() ? found->second : 0;
}

}  // namespace ad::event
