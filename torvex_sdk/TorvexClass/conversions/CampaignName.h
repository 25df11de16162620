#pragma once

#include <optional>
#include <string>

/// What the name of one of the maker's campaigns tells about it.
struct CampaignName {
    std::string country;  ///< its two letters, or "" for an unknown country
    float price;

    /// Reads a name such as "X美国_a_b_c_d_e_f_g@2.5@h&0.4&i", which stands for US and 1.0. Returns nullopt
    /// if the name has another form.
    static std::optional<CampaignName> parse(const std::string& name);
};
