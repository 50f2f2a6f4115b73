#include "rules/analytics/notices/notice.h"

#include <gtest/gtest.h>

namespace analytics::notice_test {

TEST(Notice, KeepsWhatALaterTextCannotSay) {
    Notice notice({}, "spring");
    notice.ApplyParameterString(
        "body=Five = 5;placements= world , shop,;date=2024-05-01 13:45:00Z;priority=2;read=True;param_award_Dice=5");
    notice.ApplyParameterString("read=perhaps;priority=high;date=soon;param_=1");
    EXPECT_EQ(notice.CreateParameterString(),
              "id=spring;date=2024-05-01 13:45:00Z;placements=world,shop;priority=2;body=Five = 5;read=True;param_award_Dice=5");
}

}  // namespace analytics::notice_test
