/*
 * Tests the hidden way into the debug tools: a gesture or a key opens a panel, and a code typed
 * there activates a listener. Input is sent to a test engine, then frames run at a fixed step with
 * the service updated after each, so all durations are simulated time. The panel itself is looked
 * up on the stage whenever a key is typed, since it comes and goes with the service's state.
 */
#include <gmock/gmock.h>

#include "engine/app/screen.h"
#include "engine/input/input.h"
#include "engine/scene/stage.h"
#include "kit/debug/secret_input/secret_code_listener.h"
#include "kit/debug/secret_input/secret_input_panel_mono.h"
#include "kit/debug/secret_input/secret_input_service.h"
#include "test_engine.h"

namespace debug {
namespace {

class SecretInputTest : public testing::Test {
protected:
    // The panel has to be allowed before a gesture can open it. The end of the first test takes
    // the permission back and shows that the same gesture then does nothing.
    SecretInputTest() { service.SetInputPanelAllowed(true); }

    // Advances engine and service together, frame by frame. One long step would not do, because
    // holding, typing and closing all depend on time passing between updates.
    void Wait(float seconds) {
        for (; seconds > 0; seconds -= k_frame) {
            engine->RunFrame(k_frame);
            service.Update();
        }
    }
    // Holds fingers on the screen. Their places are in shares of its width and height.
    void Hold(const std::vector<glm::vec2>& fingers, float seconds) {
        const glm::vec2 size = engine->GetScreen().Size();
        // The index serves as the finger's number and is used again for FingerUp, so that each
        // release matches its press.
        for (std::size_t i = 0; i < fingers.size(); ++i)
            engine->GetInput().Send({.kind = engine::InputKind::FingerDown, .number = static_cast<int>(i), .position = fingers[i] * size});
        Wait(seconds);
        for (std::size_t i = 0; i < fingers.size(); ++i)
            engine->GetInput().Send({.kind = engine::InputKind::FingerUp, .number = static_cast<int>(i), .position = fingers[i] * size});
        // A few more frames let the service notice the release before the caller looks at the
        // result.
        Wait(3 * k_frame);
    }
    void Type(const std::string& keys) {
        for (const char key : keys) {
            // The panel may have closed after an earlier key. The key is then dropped, but its
            // half second passes all the same.
            if (const auto panel = engine->GetStage().Find<SecretInputPanelMono>()) panel->OnInput(std::string(1, key));
            Wait(0.5f);
        }
    }

    static constexpr float k_frame = 1 / 60.f;
    // Declared before the service, which is constructed from it.
    TestEngine engine{{{"Prefabs/SecretInput/SecretCodePanel.json",
                        R"({"Type": "Template", "Data": {"Components": [{"Type": "SecretInputPanelMono"}]}})"}}};
    SecretInputService service{*engine};
};

TEST_F(SecretInputTest, OpensAfterTwoOppositeCornersWereHeldForAWhile) {
    const glm::vec2 lowerLeft(0.05f), upperRight(0.95f), upperLeft(0.05f, 0.95f), lowerRight(0.95f, 0.05f);
    struct Case {
        std::vector<glm::vec2> fingers;
        float seconds;
        bool opens;
    };
    // The hold has a lower and an upper limit: 3 seconds open the panel, 1.5 and 4.5 do not. Only
    // lower left with upper right counts, so the other diagonal fails, as do two fingers in one
    // corner and a third finger elsewhere.
    const Case cases[] = {{{lowerLeft, upperRight}, 3, true},     {{lowerLeft, upperRight}, 1.5f, false},
                          {{lowerLeft, upperRight}, 4.5f, false}, {{lowerLeft, lowerLeft}, 3, false},
                          {{upperLeft, lowerRight}, 3, false},    {{lowerLeft, upperRight, glm::vec2(0.5f)}, 3, false}};
    for (const Case& each : cases) {
        Hold(each.fingers, each.seconds);
        EXPECT_EQ(service.InputPanelShown(), each.opens) << each.fingers.size() << " fingers for " << each.seconds;
        // Closes the panel, so that a case which opened it cannot make the next one seem to
        // succeed.
        service.EnableInputPanel(false);
    }
    service.SetInputPanelAllowed(false);
    Hold({lowerLeft, upperRight}, 3);
    EXPECT_FALSE(service.InputPanelShown());
}

TEST_F(SecretInputTest, TheKeyPOpensItTooAndItClosesWhenNobodyTypes) {
    engine->GetInput().Send({.kind = engine::InputKind::KeyDown, .number = 'p'});
    // Holding the key is not enough, however long; the panel opens on release.
    Wait(3);
    EXPECT_FALSE(service.InputPanelShown());
    engine->GetInput().Send({.kind = engine::InputKind::KeyUp, .number = 'p'});
    Wait(0.1f);
    EXPECT_TRUE(service.InputPanelShown());
    // The panel has now been open for about 5.6 seconds without a key and is still there. One
    // second later it is closed and its object has left the stage.
    Wait(5.5f);
    EXPECT_TRUE(service.InputPanelShown());
    Wait(1);
    EXPECT_FALSE(service.InputPanelShown());
    EXPECT_FALSE(engine->GetStage().Find<SecretInputPanelMono>());
}

TEST_F(SecretInputTest, ACodeOpensItsToolOnceUntilThatIsClosed) {
    SecretCodeListener listener("Tool", "123"), other("Other", "99");
    service.AddSecretCodeListener(listener);
    service.AddSecretCodeListener(other);

    service.EnableInputPanel(true);
    // The code is the end of what was typed, but the 4 before it makes the whole entry wrong.
    Type("4123");
    EXPECT_FALSE(listener.Activated()) << "a wrong key spoils the code";
    // Two idle seconds clear the entry, while the half second between keys does not. Without this
    // wait the 4 would still spoil what follows.
    Wait(2);
    Type("12");
    Wait(2);
    Type("3");
    EXPECT_FALSE(listener.Activated()) << "a pause spoils the code, too";
    Wait(2);
    Type("123");
    EXPECT_TRUE(listener.Activated());
    EXPECT_FALSE(other.Activated());
    EXPECT_FALSE(service.InputPanelShown());

    service.EnableInputPanel(true);
    // An activated listener does not react again until it is reset, so the panel stays open
    // instead of closing as it did after the first success.
    Type("123");
    EXPECT_TRUE(service.InputPanelShown()) << "the tool is open already";
    listener.Reset();
    // The digits typed in vain are still in the entry and have to expire first.
    Wait(2);
    Type("123");
    EXPECT_TRUE(listener.Activated());
}

}  // namespace
}  // namespace debug
