#pragma once

#include <gmock/gmock.h>
#include <optional>

#include "engine/base/main_loop.h"
#include "fake_clock.h"
#include "log_lines.h"
#include "services/backend/backend_client.h"
#include "stand_ins/server/doors/direct_door.h"
#include "stand_ins/server/server.h"
#include "temp_folder.h"

// A transport to the server that records all requests.
class TappedLine : public backend::IHttpTransport {
public:
    struct Sent : backend::HttpRequest {
        engine::DateTime at;
    };

    TappedLine(stand_ins::Server& server, FakeClock& clock) : door(server, clock), m_clock(clock) {}

    engine::Task<backend::HttpResponse> Send(backend::HttpRequest request, std::shared_ptr<backend::IBodyReceiver> receiver) override {
        // Noted before anything answers, so requests that are forged or that fail are found in the
        // record too.
        sent.push_back({request, m_clock.now});
        if (auto answer = forge ? forge(request) : std::nullopt) return engine::CompletedTask(*answer);
        return door.Send(request, receiver);
    }

    std::vector<Sent> To(std::string_view method, std::string_view path) const {
        std::vector<Sent> found;
        // The method must be equal, but the path may stand anywhere in the address, so "/a" also
        // finds "/a/b?c=d".
        std::ranges::copy_if(sent, std::back_inserter(found),
                             [&](const Sent& s) { return s.Method == method && s.Url.find(path) != s.Url.npos; });
        return found;
    }

    stand_ins::DirectDoor door;
    std::vector<Sent> sent;
    // May answer a request in the server's place.
    std::function<std::optional<backend::HttpResponse>(const backend::HttpRequest&)> forge;

private:
    FakeClock& m_clock;
};

// Tests with phones that run nothing but the backend client, and with their server.
class BackendTest : public testing::Test {
protected:
    struct Phone {
        Phone(stand_ins::Server& server, FakeClock& clock) : clock(clock), line(server, clock) { Restart(); }

        void Restart() {
            // The old client is destroyed before the new one is built. With a single reset to the
            // new client, two of them would be alive over the same folder for a moment.
            client.reset();
            // The door is also the client's reachability, so taking the door offline changes what
            // the client is told about its network.
            client.reset(new BackendClient{folder.Path(), clock, line, line.door});
        }
        backend::GameManagerService* operator->() { return &client->gm; }

        FakeClock& clock;
        const TempFolder folder;
        TappedLine line;
        std::unique_ptr<BackendClient> client;
    };

    void Wait(double seconds) {
        // A second has 100 frames of 10 milliseconds: Wait(0.5) runs 50 frames. The clock moves
        // first, so what falls due is seen in the same frame.
        for (int frame = 0; frame < seconds * 100; ++frame) {
            clock.Advance(engine::TimeSpan::Milliseconds(10));
            loop.BeginFrame();
            loop.Pass();
        }
    }
    template <class T>
    T Await(engine::Task<T> task) {
        // Gives up after 6000 frames, a minute of the fake clock, so a task that never ends can't
        // hang the test here.
        for (int frame = 0; frame < 6000 && !task.IsCompleted(); ++frame) Wait(0.01);
        return task.Result();
    }
    void Connect(Phone& device) { ASSERT_EQ(Await(device->Connect()), backend::ResponseType::Success); }
    void Fail(std::string method, std::string path, int status, int times = -1) {
        server.AddFault({.path = std::move(path), .method = std::move(method), .times = times, .status = status});
    }

    LogLines log;
    engine::MainLoop loop;
    FakeClock clock;
    const TempFolder serverFolder;
    stand_ins::Server server{{serverFolder.Path(), stand_ins::ContentFiles::ProjectFolder(), 1}, clock};
    Phone phone{server, clock};
};
