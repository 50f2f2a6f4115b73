#include "app/clumsy/clumsy_player.h"

#include "app/clumsy/seeds.h"

namespace clumsy {

// CLUMSY_SEEDS=1000 makes so many players, CLUMSY_SEEDS=200-299 those of these seeds. One's story is told with CLUMSY_DIARY=1:
//     CLUMSY_SEEDS=17-17 CLUMSY_DIARY=1 build/release/bin/tests --gtest_filter='*ClumsyPlayerOfSeed*'
class ClumsyPlayerOfSeed : public ClumsyPlayer, public testing::WithParamInterface<int> {
protected:
    ClumsyPlayerOfSeed() : ClumsyPlayer(GetParam()) {}
};

TEST_P(ClumsyPlayerOfSeed, CanAlwaysPlayOnAndKeepsWhatIsHis) {
    ASSERT_NO_FATAL_FAILURE(BeginSomewhere());
    for (int evening = 0; evening < 6; ++evening) {
        ASSERT_NO_FATAL_FAILURE(PlayForAWhile());
        if (evening % 2 == 0) ASSERT_TRUE(FindBack());
    }
    ComeBackToEveryDevice();
}

INSTANTIATE_TEST_SUITE_P(, ClumsyPlayerOfSeed, Seeds("CLUMSY_SEEDS", 3), testing::PrintToStringParamName());

}  // namespace clumsy
