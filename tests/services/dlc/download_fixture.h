#pragma once

#include <chrono>
#include <gmock/gmock.h>

#include "fake_clock.h"
#include "log_lines.h"
#include "services/dlc/download_client.h"
#include "stand_ins/server/doors/direct_door.h"
#include "stand_ins/server/server.h"
#include "temp_folder.h"

// A phone with a download client, and a server that has only what the test puts there.
class DownloadFixture : public testing::Test {
protected:
    // Starts a new run. The run before ends as with a dead battery, and nothing that it had begun goes on.
    void Start(bool useChecksums = false) {
        client.reset();
        loop.emplace();
        client.reset(new DownloadClient{{phone.Path(), clock, network, network}, resources.Path(), clock, useChecksums});
        Await(client->backend.gm.Connect());
    }

    void RunFrame() {
        clock.Advance(engine::TimeSpan::Milliseconds(20));
        client->RunFrame();
    }
    // Waits for a condition. Worker threads take real time, so the limit is in real time, too.
    bool Until(const std::function<bool()>& condition) {
        const auto end = std::chrono::steady_clock::now() + std::chrono::seconds(60);
        while (!condition() && std::chrono::steady_clock::now() < end) RunFrame();
        return condition();
    }
    template <class T>
    T Await(engine::Task<T> task) {
        Until([&] { return task.IsCompleted(); });
        return task.Result();
    }
    void Wait(double seconds) {
        const engine::DateTime end = clock.now + engine::TimeSpan::Seconds(seconds);
        while (clock.now < end) RunFrame();
    }

    // Puts an event onto the server that always runs. `furtherMembers` is appended to its JSON, and so begins with a comma.
    void OfferEvent(const std::string& name, const std::string& furtherMembers = {}) {
        server.Content().Put("events/" + name + "/event.json",
                             R"({"kind": "race.event.kq.v1", "content": {"component-views": [], "components": {"goals": [1]}},
                                 "calendar": {"first-day": 0, "days": 9999, "every-days": 9999})" +
                                 furtherMembers + "}");
    }
    void Withdraw(const std::string& path) { server.SetSwitch("withdrawn", stand_ins::Array{engine::Value(path)}); }

    LogLines log;
    FakeClock clock;
    const TempFolder phone, resources, serverFolder;
    std::optional<engine::MainLoop> loop{std::in_place};
    stand_ins::Server server{{.dataFolder = serverFolder.Path()}, clock};
    stand_ins::DirectDoor network{server, clock};
    std::unique_ptr<DownloadClient> client;
};
