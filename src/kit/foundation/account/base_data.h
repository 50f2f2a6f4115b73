#pragma once

#include "engine/base/date_time.h"
#include "engine/base/list.h"
#include "engine/data/described.h"
#include "kit/foundation/account/buffered_dictionary.h"
#include "kit/foundation/account/buffered_set.h"

namespace foundation {

// A player's values by type and key.
class IBufferedDataProvider {
public:
    virtual ~IBufferedDataProvider() = default;

    virtual BufferedDictionary<int>& Ints() = 0;
    virtual BufferedDictionary<float>& Floats() = 0;
    virtual BufferedDictionary<std::string>& Strings() = 0;
    virtual BufferedDictionary<bool>& Bools() = 0;
    virtual BufferedDictionary<engine::DateTime>& Dates() = 0;
    virtual BufferedDictionary<engine::TimeSpan>& Durations() = 0;
    virtual AccountBufferedSet<std::string>& Tags() = 0;
};

// What is saved of a player. A derived class describes its own members beside these, and adds its own containers to
// Containers.
class BaseData : public engine::Described, public IBufferedDataProvider {
public:
    BaseData();
    BaseData(const BaseData&) = delete;
    BaseData& operator=(const BaseData&) = delete;

    BufferedDictionary<int>& Ints() override { return m_ints; }
    BufferedDictionary<float>& Floats() override { return m_floats; }
    BufferedDictionary<std::string>& Strings() override { return m_strings; }
    BufferedDictionary<bool>& Bools() override { return m_bools; }
    BufferedDictionary<engine::DateTime>& Dates() override { return m_dates; }
    BufferedDictionary<engine::TimeSpan>& Durations() override { return m_durations; }
    AccountBufferedSet<std::string>& Tags() override { return m_tags; }

    // Called before the data is written: the containers' changes become part of it.
    void PrepareForSave();

    void Describe(engine::Fields& f) override;

protected:
    engine::List<IBufferedContainer*> Containers;

private:
    BufferedDictionary<int> m_ints;
    BufferedDictionary<float> m_floats;
    BufferedDictionary<std::string> m_strings;
    BufferedDictionary<bool> m_bools;
    BufferedDictionary<engine::DateTime> m_dates;
    BufferedDictionary<engine::TimeSpan> m_durations;
    AccountBufferedSet<std::string> m_tags;
};

}  // namespace foundation
