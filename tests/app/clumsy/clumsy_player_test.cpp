#include "app/clumsy/clumsy_player.h"

#include <cstdlib>

namespace clumsy {

// CLUMSY_SEEDS=1000 makes so many players. One's story is repeated by its number, and told with CLUMSY_DIARY=1:
//     CLUMSY_SEEDS=18 CLUMSY_DIARY=1 build/release/bin/tests --gtest_filter='*ClumsyPlayerOfSeed*/17'
int NumberOfPlayers() {
    const char* const wanted = std::getenv("CLUMSY_SEEDS");
    return wanted ? std::atoi(wanted) : 3;
}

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

INSTANTIATE_TEST_SUITE_P(, ClumsyPlayerOfSeed, testing::Range(0, NumberOfPlayers()));

}  // namespace clumsy
