/*
 * Reads the text of one day into a GTDataDay, writes it again and compares the two, which covers
 * the current form, older forms and damaged texts.
 */
#include "torvex_sdk/TorvexClass/statistics/user/GTDataDay.h"

#include <gtest/gtest.h>

using gtuser2::GTDataDay;

namespace {

struct StoredDay {
    const char* text;
    // Empty if the day was unused or its text has the wrong number of fields.
    const char* storedAgain;
};

class GTDataDayText : public testing::TestWithParam<StoredDay> {};
// In the last row "x" and "z" are read as 0 and "3y" as 3. The level "7" has too few parts and is
// dropped, and of the entries named P the last one stands.
INSTANTIATE_TEST_SUITE_P(
    Texts, GTDataDayText,
    testing::Values(StoredDay{"1,30,0,0,0,0,0,0,0.000,0,0,N,N,N", "1,30,0,0,0,0,0,0,0.000,0,0,N,N,N"},
                    StoredDay{"1,1,2,3,4,5,6,7,8.125,9,10,1*2*3|4*5*6,a*1*2*3*4*5|b*6*7*8*9*10,1*2|3*4",
                              "1,1,2,3,4,5,6,7,8.125,9,10,1*2*3|4*5*6,a*1*2*3*4*5|b*6*7*8*9*10,1*2|3*4"},
                    // An older version did not count house ads, nor how long a level was played.
                    StoredDay{"1,0,0,0,0,0,0,0,0,0,0,1*2,P*1*2*3*4,N",
                              "1,0,0,0,0,0,0,0,0.000,0,0,1*2*0,P*1*2*3*4*0,N"},
                    // The app was not used.
                    StoredDay{"0,30,0,0,0,0,0,0,0.000,0,0,N,N,N", ""},
                    // Damaged texts
                    StoredDay{"", ""}, StoredDay{"1,30,0,0,0,0,0,0,0.000,0,0,N,N", ""},
                    StoredDay{"1,30,0,0,0,0,0,0,0.000,0,0,N,N,N,N", ""},
                    StoredDay{"1,x,-2,3y,,0,0,0,z,0,0,7||1*1*1*1,P*1|P*1*0*0*0|P*2*0*0*0|,5||",
                              "1,0,-2,3,0,0,0,0,0.000,0,0,1*1*0,P*2*0*0*0*0,N"}));

TEST_P(GTDataDayText, KeepsWhatCanBeRead) {
    EXPECT_EQ(GTDataDay::create(GetParam().text)->toJsonString(), GetParam().storedAgain);
}

}  // namespace
