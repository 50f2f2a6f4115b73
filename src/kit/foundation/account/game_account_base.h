#pragma once

#include <concepts>
#include <memory>
#include <string>
#include <string_view>

#include "engine/app/device_clock.h"
#include "engine/base/listeners.h"
#include "engine/base/task.h"
#include "engine/base/undo.h"
#include "kit/foundation/account/base_data.h"

namespace foundation {

// A player's account: values to read and change, saved on request.
class IAccount : public IBufferedDataProvider {
public:
    virtual const std::string& ID() const = 0;

    // The account as JSON, with all changes.
    virtual bool TrySerialize(std::string& json) = 0;
    // Reads the account anew. False, and nothing changes, when the text holds no account.
    virtual bool TryDeserialize(std::string_view json) = 0;

    // Saves the account on the device, to the backend, or both; answers whether it worked.
    virtual engine::Task<bool> RequestSave(bool local, bool remote) = 0;
    // Saves on the device only. The backend gets these changes with the next save that goes there.
    engine::Task<bool> SaveOnDevice() { return RequestSave(/*local*/ true, /*remote*/ false); }
    engine::Task<bool> SaveEverywhere() { return RequestSave(/*local*/ true, /*remote*/ true); }
};

class IAccountService {
public:
    virtual ~IAccountService() = default;
    virtual engine::Task<bool> RequestSave(IAccount& account, bool local, bool remote) = 0;
};

namespace detail {

std::string WriteAccountData(const BaseData& data);
// Reads the data. False, and logged, when the text doesn't fit; false when it is null.
bool ReadAccountData(std::string_view json, BaseData& data);

}  // namespace detail

// An account around its data. When the data is exchanged, whatever reads it is linked again.
template <std::derived_from<BaseData> T>
class BaseGameAccount : public IAccount, public engine::Living {
public:
    engine::Listeners<IAccount&> StartingSave;
    engine::Listeners<engine::TimeSpan> SaveCompleted;  // raised with the time that the save took

    BaseGameAccount(IAccountService& accountService, const engine::IDeviceClock& clock, std::shared_ptr<T> data, std::string id)
        : m_data(std::move(data)), m_accountService(accountService), m_clock(clock), m_id(std::move(id)) {}
    BaseGameAccount(IAccountService& accountService, const engine::IDeviceClock& clock, std::string id)
        : BaseGameAccount(accountService, clock, std::make_shared<T>(), std::move(id)) {}

    const std::string& ID() const override { return m_id; }
    BufferedDictionary<int>& Ints() override { return m_data->Ints(); }
    BufferedDictionary<float>& Floats() override { return m_data->Floats(); }
    BufferedDictionary<std::string>& Strings() override { return m_data->Strings(); }
    BufferedDictionary<bool>& Bools() override { return m_data->Bools(); }
    BufferedDictionary<engine::DateTime>& Dates() override { return m_data->Dates(); }
    BufferedDictionary<engine::TimeSpan>& Durations() override { return m_data->Durations(); }
    AccountBufferedSet<std::string>& Tags() override { return m_data->Tags(); }

    bool TrySerialize(std::string& json) override {
        m_serializing = true;
        const engine::Undo finished([this] { m_serializing = false; });
        m_data->PrepareForSave();
        json = detail::WriteAccountData(*m_data);
        return true;
    }

    bool TryDeserialize(std::string_view json) override {
        if (m_serializing) return false;
        auto data = std::make_shared<T>();
        if (!detail::ReadAccountData(json, *data)) return false;
        m_data = std::move(data);
        LinkAccess();
        return true;
    }

    engine::Task<bool> RequestSave(bool local, bool remote) override {
        StartingSave(*this);
        const std::int64_t start = m_clock.MonotonicTicks();
        const bool isSaved = co_await m_accountService.RequestSave(*this, local, remote);
        SaveCompleted(engine::TimeSpan{m_clock.MonotonicTicks() - start});
        co_return isSaved;
    }

protected:
    // Binds what reads the data to m_data.
    virtual void LinkAccess() {}

    std::shared_ptr<T> m_data;

private:
    IAccountService& m_accountService;
    const engine::IDeviceClock& m_clock;
    const std::string m_id;
    bool m_serializing = false;
};

// Base of what keeps a player's progress in one account.
template <class T>
class BaseProgressData {
public:
    explicit BaseProgressData(T& account) : m_account(account) {}
    virtual ~BaseProgressData() = default;

protected:
    virtual std::string BuildKey(std::initializer_list<std::string_view> parts) const {
        std::string key;
        for (const std::string_view part : parts) key += part;
        return key;
    }

    T& m_account;
};

}  // namespace foundation
