/*
 * Tests the rows of the debug menu that show a value and change it, one for whole numbers and one
 * for points in time. A row never gets the value itself but a provider, which hands out the
 * current value and takes changes as differences. The provider used here works on a variable of
 * the test and notes each difference, so a test can compare what was typed, what was asked for and
 * what the row shows afterwards.
 */
#include "kit/debug/debug_value_items.h"

#include <climits>
#include <gtest/gtest.h>

#include "engine/draw/text/label.h"
#include "engine/scene/stage.h"
#include "engine/scene/template.h"
#include "engine/ui/text_field.h"
#include "test_engine.h"

namespace debug {
namespace {

// Holds references, so the value and the list of deltas must outlive the row that owns this
// provider.
template <class T>
struct Quantity : IDebugQuantityProviderModifier<T> {
    Quantity(T& value, std::vector<int>& deltas) : value(value), deltas(deltas) {}
    T GetQuantity() override { return value; }
    void ModifyQuantity(int delta) override {
        deltas.push_back(delta);
        if constexpr (std::is_same_v<T, int>) {
            // Capping the step at 1000 before adding keeps the sum within int even for a delta of
            // INT_MAX. The upper bound of 50 lets a value differ from what was typed.
            value = std::min(value + std::min(delta, 1000), 50);
        } else {
            value = value + engine::TimeSpan::Seconds(delta);
        }
    }
    T& value;
    std::vector<int>& deltas;
};

class DebugValueItemsTest : public testing::Test {
protected:
    engine::SceneObject& Make(const char* name) { return engine->GetStage().Create(*engine->GetAssets().Load<engine::Template>(name)); }

    TestEngine engine{{{"Int.json", R"({"Type": "Template", "Data": {"Rect": {}, "Components": [{"Type": "Label"}, {"Type": "TextField"},
                           {"Type": "GenericIntDebugItem", "Data": {"NameLabel": "", "InputField": ""}}]}})"},
                       {"Date.json", R"({"Type": "Template", "Data": {"Rect": {}, "Components": [{"Type": "Label"},
                           {"Type": "GenericDateTimeDebugItem", "Data": {"NameLabel": "", "TimeLabel": "Time"}}], "Children": [
                           {"Name": "Time", "Rect": {}, "Components": [{"Type": "Label"}]}]}})"}}};
    std::vector<int> deltas;
};

TEST_F(DebugValueItemsTest, ATypedNumberIsWhatTheValueBecomesOnce) {
    engine::SceneObject& object = Make("Int");
    GenericIntDebugItem& row = *object.Find<GenericIntDebugItem>();
    engine::TextField& field = *object.Find<engine::TextField>();
    int value = 10;
    // The second Init must replace the first. If both stayed subscribed to the field, one typed
    // number would be applied twice and deltas would hold two entries.
    for (int i = 0; i < 2; ++i) row.Init("Dice", std::make_unique<Quantity<int>>(value, deltas));
    EXPECT_EQ(field.Text(), "10");

    // Spaces around the number are ignored. The row turns 99 into the difference 99 - 10 = 89, and
    // the provider stops at 50.
    field.EditEnded().Raise(" 99 ");
    EXPECT_EQ(value, 50);
    EXPECT_EQ(field.Text(), "50") << "what came of it";
    EXPECT_EQ(deltas, std::vector{89});
    // Text that is no number asks for no change, so the count stays at one.
    field.EditEnded().Raise("many");
    EXPECT_EQ(deltas.size(), 1u);

    value = -10;
    row.RefreshAmountLabel();
    // From -10 the difference would be 2147483657, ten more than an int can hold, so it is held at
    // INT_MAX instead of wrapping round to a negative step.
    field.EditEnded().Raise("2147483647");
    EXPECT_EQ(deltas.back(), INT_MAX);
}

TEST_F(DebugValueItemsTest, ADateThatWasNeverSetIsADash) {
    engine::SceneObject& object = Make("Date");
    GenericDateTimeDebugItem& row = *object.Find<GenericDateTimeDebugItem>();
    const engine::Label& time = *object.FindChild("Time")->Find<engine::Label>();
    engine::DateTime value;
    row.Init("Boost", std::make_unique<Quantity<engine::DateTime>>(value, deltas));
    // A default DateTime stands for no date at all and must not appear as a calendar date.
    EXPECT_EQ(time.Text(), "-");
    value = engine::DateTime::Utc(2026, 3, 1);
    // For a date the difference counts in seconds: 3600 moves midnight to 01:00.
    row.UpdateQuantity(3600);
    EXPECT_NE(time.Text().find("2026"), std::string::npos) << time.Text();
    EXPECT_NE(time.Text().find("01:00"), std::string::npos) << time.Text();
}

}  // namespace
}  // namespace debug
