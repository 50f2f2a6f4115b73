#pragma once

#include <gmock/gmock.h>

#include "engine/base/waits.h"
#include "fake_clock.h"
#include "services/backend/backend_client.h"
#include "stand_ins/server/doors/direct_door.h"
#include "stand_ins/server/server.h"
#include "temp_folder.h"

// Backend clients without a game, and the stand-in server that they share.
class OnlineDevices : public testing::Test {
protected:
    struct Device {
        OnlineDevices& test;
        const TempFolder folder;
        stand_ins::DirectDoor network{test.server, test.clock};
        std::optional<BackendClient> client;

        backend::GameManagerService& Gm() { return client->gm; }
        // Starts the game anew and connects, if there is a network.
        void Start() {
            client.emplace(folder.Path(), test.clock, network, network);
            test.Await(Gm().Connect());
        }
    };

    void Frame() {
        clock.Advance(engine::TimeSpan::Milliseconds(50));
        loop.BeginFrame();
        loop.Pass();
    }
    // Gives up after 2000 frames, which are 100 seconds on the fake clock, and returns even if the
    // condition still doesn't hold.
    void RunUntil(const std::function<bool()>& condition) {
        for (int frame = 0; frame < 2000 && !condition(); ++frame) Frame();
    }
    template <class T>
    T Await(engine::Task<T> task) {
        RunUntil([&] { return task.IsCompleted(); });
        return task.Result();
    }

    // The devices come last because their network takes the server and the clock, which have to be
    // constructed before them.
    engine::MainLoop loop;
    FakeClock clock;
    const TempFolder serverFolder;
    stand_ins::Server server{{serverFolder.Path(), stand_ins::ContentFiles::ProjectFolder(), 1}, clock};
    Device a{*this}, b{*this};
};
