#pragma once

#include <cstdint>
#include <vector>

#include <nlohmann/json_fwd.hpp>

#include "engine/base/RefCounted.h"

namespace gtuser2 {

/// What the server is told about both a purchase and a change to a prop. The members are named as in the
/// JSON.
class GTDataRecord : public engine::RefCounted {
public:
    int32_t pltid = 0;  ///< Only the game and the server know what this, ci1 and ci2 mean.
    int32_t pid = 0;    ///< the product or the prop
    int32_t ci1 = 0;
    int32_t ci2 = 0;
    int32_t lsl = 0;        ///< a level that the game names
    int32_t cdi = 0;        ///< the day, by GTUser's numbers
    int32_t flt = 0;        ///< when the player first logged in, in seconds since 1970
    int32_t cml = 0;        ///< the highest level that was reached
    int32_t ptm = 0;        ///< the minutes played so far
    int32_t lth = 0;        ///< the time zone, in hours east of UTC
    int32_t pt = 0;         ///< when this happened, in seconds since 1970
    int32_t ai = 0;         ///< the number of this record among those of its kind, from 1 on
    std::vector<int> gais;  ///< the records of the props that the player got, by their "ai"

    /// Returns the number of the next record of this kind. The settings store keeps the last one.
    int _newAutoIndex() const;

protected:
    /// `indexKey` is where the settings store has the last `ai` of this kind. It must be a constant.
    explicit GTDataRecord(const char* indexKey) : indexKey_(indexKey) {}

    /// Takes over the arguments, and adds what is known about the player at this moment.
    void fill(int pltid, int pid, const std::vector<int>& gais, int ci1, int ci2, int lsl, int cdi,
              int playSeconds, int flt);
    nlohmann::json toJson() const;
    /// Takes over what toJson() has returned. What is missing becomes 0.
    void read(const nlohmann::json& json);

private:
    const char* indexKey_;
};

}  // namespace gtuser2
