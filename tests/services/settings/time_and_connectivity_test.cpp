#include <arpa/inet.h>
#include <ifaddrs.h>
#include <net/if.h>

#include "kit/foundation/service_manager.h"
#include "services/backend/backend_test.h"

namespace settings::time_test {

using engine::DateTime;
using engine::TimeSpan;

struct Uptime : IDeviceUptimeProvider {
    std::int64_t seconds = 1000;
    std::string bootId = "first";

    std::int64_t GetUptimeInSeconds() const override { return seconds; }
    std::string BootId() const override { return bootId; }
};

// Carries out each write as well as counting it, so a test can tell a single save from a save in
// every frame while the files stay real.
struct CountingFiles : foundation::UnencryptedFileSystem {
    using UnencryptedFileSystem::UnencryptedFileSystem;
    int saves = 0;

    void SaveFile(std::string_view path, std::string_view bytes) override {
        ++saves;
        UnencryptedFileSystem::SaveFile(path, bytes);
    }
};

// The device's clock is a day ahead of the server's.
class TrustedTime : public BackendTest {
protected:
    void SetUp() override {
        device.now = clock.now + TimeSpan::Days(1);
        Start();
    }
    // emplace destroys the former service before it builds the new one over the same files and
    // uptime. What the new one knows of the past must therefore come from those files.
    void Start() {
        BackendClient& client = *phone.client;
        time.emplace(TimeServiceSetup{client.connectivity, client.requests, "kq", client.k_domain, files, files, device, uptime, focus});
    }
    // Near 0 while the backend's answer is in use; the device's own clock would give 86400 at the
    // start of a test.
    double Ahead() { return (time->UtcNow() - clock.now).TotalSeconds(); }

    // The service goes on reading these after it is built, so they are declared before it and
    // thereby outlive it.
    FakeClock device;
    Uptime uptime;
    CountingFiles files{phone.folder.Path() + "/time"};
    engine::Listeners<bool> focus;
    std::optional<TimeService> time;
};

TEST_F(TrustedTime, RunsOnTheUptimeFromTheBackendsAnswerUntilTheDeviceRestarts) {
    EXPECT_EQ(time->UtcNow(), device.now);
    Await(time->CompleteInitialisation());
    EXPECT_NEAR(Ahead(), 0, 1.1);

    // The device's clock jumps 30 days while the uptime grows by 60 seconds. The server's clock
    // stands still, so a service that follows the uptime is 60 seconds ahead, not 30 days.
    device.Advance(TimeSpan::Days(30));
    uptime.seconds += 60;
    Start();
    EXPECT_NEAR(Ahead(), 60, 1.1);
    EXPECT_EQ(time->TimeType(), TimeType::Remote);

    uptime = {};
    uptime.seconds = 5000;  // more than before the restart
    // An uptime of 5000 would pass for a later moment of the same run, as the last one was 1060.
    // Only the changed boot id shows that the two can't be compared.
    uptime.bootId = "second";
    Start();
    EXPECT_EQ(time->UtcNow(), device.now);
}

TEST_F(TrustedTime, AsksAgainWhenFocusOrNetworkReturnUntilItHasAnAnswer) {
    const std::string type = "application/vnd.quorvel.time.now-utc.v1+json", good = R"({"data": {"time": "2030-01-01T00:00:00Z"}})";
    Fail("GET", "/time", 503, 1);
    Await(time->CompleteInitialisation());
    // One flaw each: the wrong content type, no time at all, a time in the year 1, and broken
    // JSON. Each must leave the local time in use and log one error, hence the four below.
    for (const auto& [contentType, body] : {std::pair<std::string, std::string>("application/json", good),
                                            {type, R"({"data": {}})"},
                                            {type, R"({"data": {"time": "0001-01-01T00:00:00Z"}})"},
                                            {type, "{"}}) {
        phone.line.forge = [&](const auto&) { return backend::HttpResponse::Answer(200, {{"Content-Type", contentType}}, body); };
        focus(true);
        Wait(1);
        EXPECT_EQ(time->TimeType(), TimeType::Local) << body;
    }
    EXPECT_EQ(log.errors.size(), 4u);

    // The forged answer refers to the loop's variables, which are gone by now, so it must be
    // removed before anything else is sent.
    phone.line.forge = {};
    for (const bool isOnline : {false, true, false, true}) {
        phone.line.door.SetOnline(isOnline);
        phone.client->connectivity.HandleUpdate(0);
        Wait(1);
    }
    EXPECT_EQ(time->TimeType(), TimeType::Remote);
    // Forged answers never reach the server. It counts the failed call at the start and the one
    // after the first return of the network; the second return asks nothing, as there is an answer
    // by then.
    EXPECT_EQ(server.CountCalls("GET", "/time"), 2);
}

TEST_F(TrustedTime, AnAnswerFromBeforeTheAppWasPutAwayIsAskedForAgain) {
    server.AddFault({.path = "/time", .delivery = {.delaySeconds = 2}});
    const auto asking = time->CompleteInitialisation();
    Wait(1);
    // The answer takes 2 seconds and the app is put away after 1, so the time it carries is some
    // 40 minutes old on waking. The tolerance of 1.1 seconds shows that it was not used.
    clock.Sleep(TimeSpan::Minutes(40));
    uptime.seconds += 40 * 60;
    Await(asking);
    EXPECT_EQ(time->TimeType(), TimeType::Remote);
    EXPECT_NEAR(Ahead(), 0, 1.1);
}

TEST_F(TrustedTime, AnOffsetIntoThePastFallsBackToTheDeviceAndIsWrittenOnce) {
    for (const int offset : {-10, -604'800}) {
        time->OffsetHandler().UptimeDebugOffset = 0;
        time->SetSyncTime(clock.now, TimeType::Remote);
        EXPECT_EQ(time->UtcNow(), clock.now);
        // Counting starts after the sync, so writes made by that are left out. Five updates with
        // the same offset in force may then write once in all.
        files.saves = 0;
        time->OffsetHandler().UptimeDebugOffset = offset;
        for (int frame = 0; frame < 5; ++frame) {
            device.Advance(TimeSpan::Seconds(1));
            EXPECT_EQ(time->UtcNow(), device.now);
            time->HandleUpdate(1);
        }
        EXPECT_EQ(files.saves, 1);
    }
}

TEST_F(TrustedTime, ATestersOffsetsOutlastTheRunOnlyWhenAskedTo) {
    // With a factor of 2, ten updates of one second add 20 to the offset of 3600, which makes the
    // 3620 that must be kept. The device's clock doesn't move here.
    for (const auto& [mode, kept] : {std::pair("None", 0), {"Datastore", 3620}}) {
        time->OffsetHandler().SetSaveMode(mode);
        time->OffsetHandler().UptimeDebugOffset = 3600;
        time->OffsetHandler().TimeMultiplierFactor = 2;
        for (int frame = 0; frame < 10; ++frame) time->HandleUpdate(1);
        focus(false);
        Start();
        EXPECT_EQ((time->UtcNow() - device.now).TotalSeconds(), kept);
    }
}

struct Changes : engine::Living {
    std::vector<bool> heard;
    void Hear(bool isOnline) { heard.push_back(isOnline); }
};

TEST(DeviceNetwork, AnAddressThatNoNetworkGaveLeadsNowhere) {
    using enum NetworkReachability;
    const std::tuple<std::string, const char*, NetworkReachability> cases[] = {
        {"dummy0", "fe80::1", NotReachable},
        {"wlan0", "169.254.1.1", NotReachable},
        {"wlan0", "192.168.1.2", ReachableViaLocalAreaNetwork},
        {"wlan0", "2001:db8::1", ReachableViaLocalAreaNetwork},
        {"rmnet0", "10.0.0.2", ReachableViaCarrierDataNetwork},
    };
    // Each case is copied because ifa_name needs a writable pointer, and the array is const.
    for (auto [name, address, expected] : cases) {
        // Both addresses are declared outside the branches, since link keeps only a pointer to the
        // one that is filled in.
        sockaddr_in shortAddress{};
        sockaddr_in6 longAddress{};
        ifaddrs link{};
        link.ifa_name = name.data();
        link.ifa_flags = IFF_UP | IFF_RUNNING;
        if (inet_pton(AF_INET, address, &shortAddress.sin_addr) == 1) {
            shortAddress.sin_family = AF_INET;
            link.ifa_addr = reinterpret_cast<sockaddr*>(&shortAddress);
        } else {
            ASSERT_EQ(inet_pton(AF_INET6, address, &longAddress.sin6_addr), 1);
            longAddress.sin6_family = AF_INET6;
            link.ifa_addr = reinterpret_cast<sockaddr*>(&longAddress);
        }
        EXPECT_EQ(ReachabilityThrough(link), expected) << address;
    }
}

using Connectivity = BackendTest;

TEST_F(Connectivity, ListenersHearOfWhatHasChangedSinceTheLastFrame) {
    ConnectivityService& service = phone.client->connectivity;
    Changes changes;
    service.OnConnectionStatusChanged.Add(&changes, &Changes::Hear);
    const auto request = backend::HttpRequestBuilder().WithTimeoutSeconds(5);
    const auto answer = [&](std::uint32_t milliseconds) {
        // A refusal still proves that the backend was reached, so a 503 counts as being connected.
        const backend::HttpResponse refusal{.ResultCode = 503, .RoundTripTimeMilliseconds = milliseconds};
        service.ProcessResponse(request, refusal, 0);
    };
    // A failure and an answer within one frame cancel out, and listeners hear nothing.
    service.ProcessResponse(request, nullptr, 0);
    answer(100);
    service.HandleUpdate(0);
    EXPECT_THAT(changes.heard, testing::IsEmpty());

    service.ProcessResponse(request, nullptr, 0);
    service.HandleUpdate(0);
    service.HandleUpdate(0);
    answer(200);
    service.HandleUpdate(0);
    EXPECT_THAT(changes.heard, testing::ElementsAre(false, true));

    answer(7000);
    // The 7000 counts as 5000, the request's timeout: (100 + 200 + 5000) / 3 is 1766, rounded
    // down.
    EXPECT_EQ(service.ConnectivityQoS().AverageMilliseconds(), 1766);
    // Ten new answers must push out the three older ones entirely, or the average would stay above
    // 10.
    for (int i = 0; i < 10; ++i) answer(10);
    EXPECT_EQ(service.ConnectivityQoS().AverageMilliseconds(), 10);
}

TEST_F(Connectivity, ARequestThatIsGivenUpTellsNothingWhenOthersWereAnsweredMeanwhile) {
    ConnectivityService& service = phone.client->connectivity;
    const backend::HttpRequestBuilder request;
    service.ProcessResponse(request, backend::HttpResponse{.ResultCode = 200}, 0);
    clock.Advance(engine::TimeSpan::Seconds(4));
    // The last answer came 4 seconds ago. A request given up after 5 seconds began before it and
    // proves nothing; one given up after 3 began later, so the connection is lost.
    for (const auto& [seconds, isOnline] : {std::pair{5, true}, {3, false}}) {
        service.ProcessResponse(request, backend::HttpResponse{.RoundTripTimeMilliseconds = seconds * 1000u}, 0);
        EXPECT_EQ(service.ConnectionStatus(), isOnline) << seconds;
    }
}

TEST_F(Connectivity, TheNetworksReturnIsToldWhenTheBackendCanBeCalled) {
    struct Caller : engine::Living {
        explicit Caller(ConnectivityService& service) : service(service) {}
        // Notes the status at the moment of the call, so the single true below means both that the
        // return is told once and that the service already counts as connected by then.
        void Call() { calls.push_back(service.ConnectionStatus()); }
        ConnectivityService& service;
        std::vector<bool> calls;
    };
    ConnectivityService& service = phone.client->connectivity;
    Caller caller(service);
    service.OnNetworkReturned.Add(&caller, &Caller::Call);
    phone.line.door.SetOnline(false);
    service.HandleUpdate(0);
    service.ProcessResponse(backend::HttpRequestBuilder(), nullptr, 0);
    phone.line.door.SetOnline(true);
    for (int second = 0; second < 10; ++second) {
        service.HandleUpdate(0);
        clock.Advance(engine::TimeSpan::Seconds(1));
    }
    EXPECT_THAT(caller.calls, testing::ElementsAre(true));
}

TEST_F(Connectivity, AnOverrideForTheNextRunHoldsForThatRunOnly) {
    phone.client->connectivity.SetOverrideNextSession(ConnectivityOverrideStates::OverrideToUnconnected);
    // The override is set during the first run and leaves that one alone: online now, offline
    // after one restart, online again after the next.
    for (const bool isOnline : {true, false, true}) {
        EXPECT_EQ(phone.client->connectivity.ConnectionStatus(), isOnline);
        phone.Restart();
    }
}

}  // namespace settings::time_test
