// The stand-in server under load, and a large pack on its way to the device; both over real sockets on 127.0.0.1.

#include <benchmark/benchmark.h>
#include <chrono>
#include <fstream>
#include <malloc.h>
#include <thread>
#include <zip.h>

#include "engine/app/device_clock.h"
#include "services/backend/transport/curl_transport.h"
#include "services/dlc/download_client.h"
#include "stand_ins/server/doors/loopback_network.h"
#include "stand_ins/server/doors/socket_door.h"
#include "stand_ins/server/hosts.h"
#include "stand_ins/server/server.h"
#include "temp_folder.h"

namespace {

using Watch = std::chrono::steady_clock;

double MillisecondsSince(Watch::time_point start) { return std::chrono::duration<double, std::milli>(Watch::now() - start).count(); }

// "VmRSS:" is what the process holds now, "VmHWM:" the most since it was last reset.
double Megabytes(const std::string& figure) {
    std::ifstream status("/proc/self/status");
    double kilobytes = 0;
    for (std::string word; status >> word;) {
        if (word == figure) status >> kilobytes;
    }
    return kilobytes / 1024;
}

struct Network {
    const TempFolder serverFolder;
    engine::DeviceClock clock;
    engine::MainLoop loop;
    stand_ins::Server server{{.dataFolder = serverFolder.Path()}, clock};
    stand_ins::SocketDoor door{server, 0};
    stand_ins::LoopbackNetwork loopback{door.Address()};
    backend::CurlTransport transport{"Game/1.0"};
};

// A hundred files of a megabyte each, which deflate can't shrink.
void OfferLargePack(Network& network) {
    std::string noise(1 << 20, '\0');
    engine::Random random(1);
    for (char& byte : noise) byte = static_cast<char>(random.Bits());
    const std::string folder = network.serverFolder.Path() + "/content/dlc/1";
    std::filesystem::create_directories(folder);
    zip_t* const zip = zip_open((folder + "/Large.zip").c_str(), ZIP_CREATE, nullptr);
    for (zip_uint64_t file = 0; file < 100; ++file) {
        zip_file_add(zip, std::to_string(file).c_str(), zip_source_buffer(zip, noise.data(), noise.size(), 0), 0);
        zip_set_file_compression(zip, file, ZIP_CM_DEFLATE, 1);
    }
    zip_close(zip);
    network.server.Content().Publish("dlc/1/Large.zip");
}

// A pack of 100 MB on its way to the device. The memory is that of the whole process, the server's share included.
void PackOf100MB(benchmark::State& state) {
    Network network;
    OfferLargePack(network);
    const TempFolder phone;
    DownloadClient client{{phone.Path(), network.clock, network.transport, network.loopback}, phone.Path(), network.clock};
    double longestFrame = 0;
    const auto runUntil = [&](auto condition) {
        while (!condition()) {
            const auto start = Watch::now();
            client.RunFrame();
            longestFrame = std::max(longestFrame, MillisecondsSince(start));
            std::this_thread::sleep_for(std::chrono::milliseconds(16));
        }
    };
    const auto await = [&](auto task) { runUntil([&] { return task.IsCompleted(); }); };
    await(client.backend.gm.Connect());
    await(client.downloads.Initialise({}, {}, dlc::DLCPlatform::All, dlc::DLCLanguage::All, dlc::DLCQualityLevel::All, "1"));
    const dlc::DLCFile& pack = *client.downloads.GetDLCFile(client.downloads.GetAllDLCFileIds().at(0));

    malloc_trim(0);
    std::ofstream("/proc/self/clear_refs") << "5";
    const double before = Megabytes("VmRSS:");
    longestFrame = 0;
    for (auto _ : state) {
        client.downloads.SetDLCFileDownloadPriority(pack.Id(), 1);
        runUntil([&] { return pack.State() == dlc::DLCFile::FSMState::Installed || pack.Error() != dlc::DLCFile::ErrorType::None; });
    }
    if (pack.State() != dlc::DLCFile::FSMState::Installed) state.SkipWithError("The pack didn't arrive");
    state.counters["archive MB"] = static_cast<double>(pack.DownloadSize()) / (1 << 20);
    state.counters["further MB"] = Megabytes("VmHWM:") - before;
    state.counters["longest frame ms"] = longestFrame;
}
BENCHMARK(PackOf100MB)->Iterations(1)->Unit(benchmark::kMillisecond);

// Logs in, then saves and reads his state as fast as the answers come.
class BusyPlayer : public engine::Living {
public:
    int requests = 0, failures = 0;

    engine::Task<> Play(Watch::time_point end) {
        const auto login = engine::ParseJson(
            co_await Ask("POST", "/players/login", "players.login.v1", R"({"game-code": "kq", "version": "1.0", "platform": "android"})"));
        m_token = stand_ins::RequiredText(login, "session-token");
        const std::string path = "/player-state/" + stand_ins::RequiredText(login, "player-id");
        while (Watch::now() < end) {
            const std::string mark = m_token + std::to_string(requests);
            co_await Ask("PUT", path, "player-state.state.v1", R"({"data": ")" + mark + std::string(20'000, ' ') + "\"}");
            failures += (co_await Ask("GET", path, "player-state.state.v1", "")).find(mark) == std::string::npos;
        }
    }

private:
    engine::Task<std::string> Ask(std::string method, std::string path, std::string type, std::string body) {
        const backend::HttpRequest request{
            {{"Content-Type", stand_ins::MediaType(type)}, {"Authorization", "Bearer " + m_token}, {"X-Game-Code", "kq"}},
            body,
            method,
            backend::HttpRequestBuilder::ApplyUrlRewrites(stand_ins::hosts::k_api + path)};
        const backend::HttpResponse response = co_await m_transport.Send(request, nullptr);
        ++requests;
        failures += !response.Success();
        co_return response.Body;
    }

    backend::CurlTransport m_transport{"Game/1.0"};
    std::string m_token;
};

void FiftyPlayersForTenSeconds(benchmark::State& state) {
    Network network;
    std::vector<BusyPlayer> players(50);
    for (auto _ : state) {
        std::vector<engine::Task<>> playing;
        for (BusyPlayer& player : players) playing.push_back(player.Play(Watch::now() + std::chrono::seconds(10)));
        const auto all = engine::WhenAll(playing);
        while (!all.IsCompleted()) {
            network.loop.Pass();
            std::this_thread::sleep_for(std::chrono::milliseconds(1));
        }
        all.Result();
    }
    for (const BusyPlayer& player : players) {
        state.counters["requests"] += player.requests;
        state.counters["failed"] += player.failures;
    }
}
BENCHMARK(FiftyPlayersForTenSeconds)->Iterations(1)->Unit(benchmark::kMillisecond);

// Starting the server inside the game, as it does before the first picture.
void StartInside(benchmark::State& state) {
    for (auto _ : state) Network network;
}
BENCHMARK(StartInside)->Unit(benchmark::kMillisecond)->UseRealTime();

}  // namespace

BENCHMARK_MAIN();
