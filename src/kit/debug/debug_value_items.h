#pragma once

#include <functional>
#include <memory>
#include <string>

#include "engine/base/date_time.h"
#include "engine/base/listeners.h"
#include "engine/base/ref.h"
#include "engine/scene/component.h"

namespace engine {
class Label;
class TextField;
}  // namespace engine

namespace debug {

// Lets a row of a testers' page read a value of the game and change it, as the game itself would.
template <class T>
class IDebugQuantityProviderModifier {
public:
    virtual ~IDebugQuantityProviderModifier() = default;
    virtual T GetQuantity() = 0;
    // Changes the value by some steps. What a step is, the value decides: an item, a life, a second.
    virtual void ModifyQuantity(int delta) = 0;
};

// A row with a number, which a tester types anew or changes by the row's buttons. `assets/Debug/Rows/Quantity` is one.
class GenericIntDebugItem : public engine::Component {
public:
    // Listeners hear of each change that was made on this row.
    engine::Listeners<> OnQuantityUpdated;

    // Sets the row up, as often as one likes; it keeps the last value.
    void Init(const std::string& itemName, std::unique_ptr<IDebugQuantityProviderModifier<int>> value);
    void RefreshAmountLabel();
    void UpdateQuantity(int delta);
    // Takes over what the tester has typed; what is no number is ignored.
    void SetValueFromInputField(const std::string& text);

    void Describe(engine::Fields& f) override;

private:
    engine::Ref<engine::Label> m_nameLabel;
    engine::Ref<engine::TextField> m_inputField;
    std::unique_ptr<IDebugQuantityProviderModifier<int>> m_value;
    int m_lastSeenValue = 0;
};

// A row with a date and time, which its buttons move; "-" when there is none. `assets/Debug/Rows/Moment` is one.
class GenericDateTimeDebugItem : public engine::Component {
public:
    void Init(const std::string& itemName, std::unique_ptr<IDebugQuantityProviderModifier<engine::DateTime>> value);
    void RefreshAmountLabel();
    void UpdateQuantity(int delta);

    void Describe(engine::Fields& f) override;

private:
    engine::Ref<engine::Label> m_nameLabel, m_timeLabel;
    std::unique_ptr<IDebugQuantityProviderModifier<engine::DateTime>> m_value;
};

}  // namespace debug
