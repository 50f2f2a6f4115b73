#pragma once

#include <optional>
#include <string>

#include "engine/base/date_time.h"
#include "engine/base/list.h"
#include "engine/base/ref.h"
#include "engine/scene/component.h"

namespace engine {
class TextField;
}

namespace qa {

// A moment in UTC, typed in six parts.
class DateTimeEntry : public engine::Component {
public:
    void SetDateTime(engine::DateTime dateTime);
    // The moment in ISO 8601, with each part as it was typed.
    std::string GetDateTime() const;
    // The moment; throws when the parts are no date and time.
    engine::DateTime GetDateTimeAsDateTime() const;

    void Describe(engine::Fields& f) override;

private:
    engine::Ref<engine::TextField> m_yearInput, m_monthInput, m_dayInput, m_hourInput, m_minuteInput, m_secondInput;
};

// A length of time, typed in whole seconds.
class DurationEntry : public engine::Component {
public:
    void SetDuration(int seconds);
    // The length in ISO 8601; none for what is no such length.
    std::optional<std::string> TryGetDurationAsDurationString() const;

    void Describe(engine::Fields& f) override;

private:
    engine::Ref<engine::TextField> m_secondsInput;
};

// Leads the keyboard from one text field to the next with Tab, and back with Shift.
class TabNavigationHelper : public engine::Component, public engine::IUpdated {
public:
    void RegisterInputFields(const engine::List<engine::TextField*>& inputs);
    // The index of the text field that has the focus; none when none of them has it.
    std::optional<std::size_t> IsAnyFocused() const;

    void OnUpdate() override;
    void Describe(engine::Fields&) override {}

private:
    engine::List<engine::TextField*> m_selectables;
};

}  // namespace qa
