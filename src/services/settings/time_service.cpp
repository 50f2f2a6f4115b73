/*
 * Tells the game's time as a stored anchor, a moment paired with the device's uptime at that
 * moment, plus the uptime that has passed since. The constructor keeps the stored anchor or, if
 * the uptime no longer fits it, takes a new one from the device's clock; an answer from the
 * backend then replaces either. Requests wait for one another on m_asking, while m_lock guards the
 * anchor, which UtcNow may itself renew. HandleUpdate saves such a renewal later. The testers'
 * shifts are added to the uptime on reading, never to the anchor.
 */
#include "services/settings/time_service.h"

#include <cmath>
#include <limits>

#include "engine/app/device_clock.h"
#include "engine/data/fields.h"
#include "kit/foundation/debug.h"
#include "kit/foundation/json.h"
#include "kit/foundation/records/data_store_manager.h"
#include "services/backend/core/routes.h"
#include "services/backend/transport/http_request_provider.h"
#include "services/settings/connectivity_service.h"
#include "services/settings/device_uptime.h"

namespace settings {

using engine::DateTime;
using engine::TimeSpan;

class TimeDataStore : public foundation::DataStoreBase {
public:
    static constexpr const char* k_typeName = "Quorvel.Core.TimeService.TimeDataStore";

    settings::TimeType TimeType{};
    DateTime TimeAtLastSync;
    std::int64_t UptimeAtLastSync = std::numeric_limits<std::int64_t>::min();
    // The last uptime noted, at an anchor or when focus was lost. A lower one at the next start
    // shows that the device has restarted.
    std::int64_t UptimeAtSessionEnd = std::numeric_limits<std::int64_t>::min();
    std::string BootId;  // the device's boot id when these uptimes were read

    std::int64_t OffsetAtAppQuit = 0;
    std::int64_t MultiplierOffsetAtAppQuit = 0;
    int MultiplierFactorAtAppQuit = 0;
    bool SaveOffsets = false;

    void Describe(engine::Fields& f) override {
        f("TimeType", TimeType)("TimeAtLastSync", TimeAtLastSync)("UptimeAtLastSync", UptimeAtLastSync);
        f("UptimeAtSessionEnd", UptimeAtSessionEnd)("BootId", BootId)("OffsetAtAppQuit", OffsetAtAppQuit);
        f("MultiplierOffsetAtAppQuit", MultiplierOffsetAtAppQuit)("MultiplierFactorAtAppQuit", MultiplierFactorAtAppQuit);
        f("SaveOffsets", SaveOffsets);
    }
};

namespace {

// Serves both as the request's timeout and as the measure by which CheckRemoteTime finds an answer
// late.
constexpr int k_timeoutSeconds = 5;
const auto s_timeDebug = foundation::DebugManager::GetDebug<TimeService>();

struct RemoteTimeResponse {
    static constexpr const char* k_contentType = "application/vnd.quorvel.time.now-utc.v1+json";

    struct Data {
        DateTime time;

        void Describe(engine::Fields& f) { f("time", time, engine::FieldStyle::Required); }
    } data;

    void Describe(engine::Fields& f) { f("data", data, engine::FieldStyle::Required); }
};

bool IsContentTypeCorrect(const backend::HttpResponse& response) {
    const auto type = response.Headers.MediaType();
    // A response that names no type at all passes; only a different one is refused.
    if (!type || *type == RemoteTimeResponse::k_contentType) return true;
    s_timeDebug.ErrorFormat(
        "[TimeService - IsContentTypeCorrect] The response included Content-Type '{}' which cannot be accepted. The expected type is '{}'",
        *type, RemoteTimeResponse::k_contentType);
    return false;
}

std::optional<DateTime> GetResponseTimeData(const std::string& body) {
    try {
        const auto response = foundation::Json::DeserializeOrNone<RemoteTimeResponse>(body);
        if (!response) return std::nullopt;
        const std::int64_t ticks = response->data.time.ticks;
        // Thrown to land in the handler below, so that a time at or before the start of 1970 is
        // logged and dropped like other bad data.
        if (ticks <= DateTime::k_unixEpochTicks) throw engine::DataError("data.time", "a server whose clock isn't set");
        return DateTime{ticks, engine::DateTimeKind::Utc};
    } catch (const engine::SyntaxError& error) {
        s_timeDebug.ErrorFormat("[TimeService - GetResponseTimeData] Deserialisation failed! Malformed data! Error: '{}' - Data: {}",
                                error.what(), body);
    } catch (const engine::DataError& error) {
        s_timeDebug.ErrorFormat("[TimeService - GetResponseTimeData] Data validation failed! Malformed data! Error: '{}' - Data: {}",
                                error.what(), body);
    }
    return std::nullopt;
}

}  // namespace

TimeOffsetHandler::TimeOffsetHandler(TimeDataStore& data) : m_data(data) {
    if (!data.SaveOffsets) return;
    UptimeDebugOffset = data.OffsetAtAppQuit;
    TimeMultiplierOffset = data.MultiplierOffsetAtAppQuit;
    TimeMultiplierFactor = data.MultiplierFactorAtAppQuit;
}

void TimeOffsetHandler::SetSaveMode(std::string_view mode) { m_data.SaveOffsets = mode == k_saveModeDatastore; }

std::string TimeOffsetHandler::GetSaveMode() const { return m_data.SaveOffsets ? k_saveModeDatastore : k_saveModeNone; }

void TimeOffsetHandler::Update(float dt) {
    // Gathers the extra time until it exceeds a second, as the offset counts whole ones. With
    // factor 2 and frames of 0.3 s the sum goes to 0.6, then 1.2: one second is added and 0.2
    // kept. Going backwards, -1.2 adds -2 and keeps 0.8, which comes to the same.
    m_partialSeconds = TimeMultiplierFactor == 0 ? 0 : m_partialSeconds + static_cast<float>(TimeMultiplierFactor) * dt;
    if (std::abs(m_partialSeconds) <= 1) return;
    const float whole = std::floor(m_partialSeconds);
    TimeMultiplierOffset += static_cast<std::int64_t>(whole);
    m_partialSeconds -= whole;
}

// Only fills the data; the caller has to commit it. With saving off it writes zeros, so the shifts
// of an earlier run don't linger.
void TimeOffsetHandler::Save() {
    m_data.OffsetAtAppQuit = m_data.SaveOffsets ? UptimeDebugOffset.load() : 0;
    m_data.MultiplierOffsetAtAppQuit = m_data.SaveOffsets ? TimeMultiplierOffset.load() : 0;
    m_data.MultiplierFactorAtAppQuit = m_data.SaveOffsets ? TimeMultiplierFactor : 0;
}

TimeService::TimeService(TimeServiceSetup setup)
    : m_setup(std::move(setup)),
      m_dataStoreManager(std::make_unique<foundation::DataStoreManager>(m_setup.fileSystem, m_setup.encryptedFileSystem)),
      m_data(m_dataStoreManager->RegisterDeviceStorage<TimeDataStore>()),
      m_offsetHandler(*m_data) {
    m_setup.focusChanged.Add(this, &TimeService::OnFocusChanged);
    // Compares the device's boot id, as the uptime alone can't tell a restart: after it the device may have been running for longer
    // than before.
    const bool isAnotherBoot = std::exchange(m_data->BootId, m_setup.uptime.BootId()) != m_setup.uptime.BootId();
    // In these three cases the stored anchor says nothing about now, and the device's clock has to
    // do. A changed BootId is thereby saved too, as SetSyncTime commits.
    if (m_data->TimeType == settings::TimeType::None || isAnotherBoot || CurrentUptime() < m_data->UptimeAtSessionEnd) {
        SetSyncTime(m_setup.clock.UtcNow(), settings::TimeType::Local);
    }
}

TimeService::~TimeService() { MarkDead(); }

std::int64_t TimeService::CurrentUptimeWithoutDebugOffsets() const { return m_setup.uptime.GetUptimeInSeconds(); }

std::int64_t TimeService::CurrentUptime() const {
    return CurrentUptimeWithoutDebugOffsets() + m_offsetHandler.UptimeDebugOffset + m_offsetHandler.TimeMultiplierOffset;
}

DateTime TimeService::UtcNow() const {
    const std::scoped_lock lock(m_lock);
    // Subtracts as doubles, since whole numbers could overflow with an extreme anchor. An anchor
    // of 12:00 at uptime 1000 and an uptime of 4600 give 3600 s, so 13:00.
    const double elapsed = static_cast<double>(CurrentUptime()) - static_cast<double>(m_data->UptimeAtLastSync);
    const bool wasBeforeAnchor = std::exchange(m_isBeforeAnchor, elapsed < 0);
    if (!m_isBeforeAnchor) return m_data->TimeAtLastSync + TimeSpan::Seconds(elapsed);

    Anchor(m_setup.clock.UtcNow(), settings::TimeType::Local);
    // Asks for one save per run of negative results. A debug offset of -100 keeps the uptime below
    // each new anchor, so every call comes here and would otherwise have it saved again.
    if (!wasBeforeAnchor) m_mustCommit = true;
    return m_data->TimeAtLastSync;
}

void TimeService::SetSyncTime(DateTime time, settings::TimeType type) {
    {
        // Frees the lock before Commit, which takes it itself; one thread can't lock a std::mutex
        // twice.
        const std::scoped_lock lock(m_lock);
        Anchor(time, type);
    }
    Commit();
}

void TimeService::Anchor(DateTime time, settings::TimeType type) const {
    m_data->TimeAtLastSync = time;
    m_data->TimeType = type;
    // Leaves out the testers' shifts, so that they still count after a sync: with a debug offset
    // of 3600, an anchor at 12:00 reads 13:00 at once.
    m_data->UptimeAtLastSync = m_data->UptimeAtSessionEnd = CurrentUptimeWithoutDebugOffsets();
}

void TimeService::Commit() {
    const std::scoped_lock lock(m_lock);
    // Cleared under the lock, so an anchor that UtcNow sets afterwards raises it again and gets
    // its own save.
    m_mustCommit = false;
    m_dataStoreManager->Commit(*m_data);
}

void TimeService::HandleUpdate(float dt) {
    m_offsetHandler.Update(dt);
    if (m_mustCommit) Commit();
}

settings::TimeType TimeService::TimeType() const {
    const std::scoped_lock lock(m_lock);
    return m_data->TimeType;
}

DateTime TimeService::TimeAtLastSync() const {
    const std::scoped_lock lock(m_lock);
    return m_data->TimeAtLastSync;
}

std::int64_t TimeService::UptimeAtLastSync() const {
    const std::scoped_lock lock(m_lock);
    return m_data->UptimeAtLastSync;
}

std::string TimeService::HttpDomain() const { return backend::Routes::HttpDomain(m_setup.baseDomain); }

engine::Task<> TimeService::CompleteInitialisation() {
    {
        // Asks even if the stored time came from the backend. The listeners are added only after
        // this block, so focus and network bring no second request meanwhile.
        const auto held = co_await m_asking.Take();
        co_await CheckRemoteTime();
    }
    m_setup.focusChanged.Add(this, &TimeService::OnChanceToSync);
    m_setup.connectivity.OnNetworkReturned.Add(this, &TimeService::SyncUnlessDone);
}

void TimeService::OnChanceToSync(bool isThere) {
    if (isThere) SyncUnlessDone();
}

engine::Task<> TimeService::SyncUnlessDone() {
    const auto held = co_await m_asking.Take();  // waits for a request that is under way, and asks again if that one fails
    // Looks at the type only after the wait, as the request before may just have succeeded. A
    // Remote time kept from an earlier run counts too.
    if (TimeType() != settings::TimeType::Remote) co_await CheckRemoteTime();
}

void TimeService::OnFocusChanged(bool hasFocus) {
    if (hasFocus) return;
    {
        const std::scoped_lock lock(m_lock);
        m_data->UptimeAtSessionEnd = CurrentUptimeWithoutDebugOffsets();
    }
    m_offsetHandler.Save();
    Commit();
}

engine::Task<> TimeService::CheckRemoteTime() {
    const std::int64_t asked = CurrentUptimeWithoutDebugOffsets();
    const std::optional<DateTime> time = co_await GetRemoteTimeAsync();
    // While the app is put away, the backend's answer waits unread. If it is read late, the time in it is out of date, and the
    // backend is asked again.
    if (CurrentUptimeWithoutDebugOffsets() - asked > k_timeoutSeconds + 1) {
        // With an uptime of 100 at the request, a return at 106 is in time and one at 107 is late.
        // A request that failed in time leaves the anchor alone.
        co_await CheckRemoteTime();
    } else if (time) {
        SetSyncTime(*time, settings::TimeType::Remote);
    }
}

engine::Task<std::optional<DateTime>> TimeService::GetRemoteTimeAsync() {
    if (!m_setup.connectivity.ConnectionStatus()) co_return std::nullopt;
    backend::HttpRequestBuilder request;
    request.Get().WithUrl(HttpDomain() + "/time/now/utc").WithTimeoutSeconds(k_timeoutSeconds);
    request.AddHeader("X-Game-Code", m_setup.gameCode).AddHeader("Accept", RemoteTimeResponse::k_contentType);
    try {
        const backend::HttpResponse response = co_await m_setup.requestProvider.SendRequest(request.Build());
        m_setup.connectivity.ProcessResponse(request, response, 0);
        if (response.Success() && !response.Body.empty() && IsContentTypeCorrect(response)) co_return GetResponseTimeData(response.Body);
        if (!response.Success())
            s_timeDebug.WarnFormat("[TimeService - GetRemoteTimeAsync] Request failed: {}", response.ErrorResultString);
    } catch (const std::exception& error) {
        m_setup.connectivity.ProcessResponse(request, nullptr, 0);
        s_timeDebug.ErrorFormat("[TimeService - GetRemoteTimeAsync] Request failed because of exception: {}", error.what());
    }
    co_return std::nullopt;
}

// Moments before 1970 become 0, as the unsigned result can't be negative; fractions of a
// millisecond are dropped.
std::uint64_t TimeService::ToEpochMilliseconds(DateTime date) {
    return static_cast<std::uint64_t>(std::max<std::int64_t>(date.ticks - DateTime::k_unixEpochTicks, 0) / TimeSpan::k_ticksPerMillisecond);
}

DateTime TimeService::EpochSecondsToDateTime(std::uint64_t seconds) {
    // Limits the seconds before multiplying, as a huge number times 1000 would wrap round to some
    // other date.
    return EpochMillisecondsToDateTime(std::min(seconds, ToEpochSeconds({DateTime::k_lastTicks})) * 1000);
}

DateTime TimeService::EpochMillisecondsToDateTime(std::uint64_t milliseconds) {
    // Numbers beyond the last moment that a DateTime holds give that moment, to the millisecond,
    // which also keeps the multiplication in range.
    const auto fitting = static_cast<std::int64_t>(std::min(milliseconds, ToEpochMilliseconds({DateTime::k_lastTicks})));
    return {DateTime::k_unixEpochTicks + fitting * TimeSpan::k_ticksPerMillisecond, engine::DateTimeKind::Utc};
}

}  // namespace settings
