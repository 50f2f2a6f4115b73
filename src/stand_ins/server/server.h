#pragma once

#include <atomic>
#include <functional>
#include <map>
#include <memory>
#include <mutex>

#include "engine/base/random.h"
#include "stand_ins/server/content_files.h"
#include "stand_ins/server/routes.h"

namespace engine {
class IDeviceClock;
}

namespace stand_ins {

// What the next calls of a route meet instead of the usual.
struct Fault {
    std::string path;    // the beginning of the calls' paths
    std::string method;  // the calls' HTTP method; any when empty
    int times = 1;       // how many calls it meets; below 0: all until the faults are cleared
    int status = 0;      // answered without running the route; with 0 the route answers
    std::string body;    // the body that goes with the status; an error in the backend's form when empty
    Delivery delivery;
    std::function<void(Answer& answer)> change;  // what a test makes of the route's answer
};

// Plays the game's backend and the partner: a function from a request to an answer. Any thread may call it; calls take
// turns, and each is one transaction.
class Server {
public:
    struct Options {
        std::string dataFolder;     // for the server's database and the files that it has packed
        std::string contentFolder;  // the content that the server offers; the folder "content" in the data folder lies over it
        std::uint64_t seed = 0;
        bool runsCalendar = false;  // the project's live events are listed too, and not only a tester's
    };

    // The constructor touches no file; the first call does.
    Server(Options options, const engine::IDeviceClock& clock);
    ~Server();

    Answer Handle(const Request& request);

    // Opens a WebSocket. When the answer is 101 the socket is in, until the door tells that it has closed.
    Answer OpenSocket(const Request& request, ISocket& socket);
    void HearSocket(ISocket& socket, const std::string& text);
    void SocketClosed(ISocket& socket);
    // Sends to all sockets of a channel, or closes them; each answers how many there are.
    int Push(const std::string& channel, const std::string& text);
    int CloseSockets(const std::string& channel);
    int CountSockets(const std::string& channel) const;

    // Steer the server, for testers and tests. The clock and the switches outlast a restart.
    void MoveClock(engine::TimeSpan by);
    void StartCalendar() { m_runsCalendar = true; }
    void AddFault(Fault fault);
    void ClearFaults();
    // Set and read a switch; both throw for a name that no area has declared.
    void SetSwitch(const std::string& name, const Value& value);
    Value Switch(const std::string& name);
    // How many calls with this method, and with a path that begins so, have come since the server's start.
    int CountCalls(std::string_view method, std::string_view path) const;

    // The functions from here on are for the routes, and for tests that hold the server itself.
    engine::DateTime Now();
    Database& Db();
    engine::Random& Chance();
    // A new id, which always has so many hexadecimal digits: no id is contained in another.
    std::string NewId(int digits = 32);
    ContentFiles& Content() { return m_content; }
    bool RunsCalendar() const { return m_runsCalendar; }

private:
    struct OpenedSocket {
        ISocket* socket;
        Request request;
        Routes::Match match;
        std::string channel;
    };

    Answer Serve(const Request& request, const std::function<Answer()>& route);
    Answer Transact(const Request& request, const std::function<Answer()>& route);
    Fault TakeFault(const Request& request);
    int ForEachSocket(const std::string& channel, const std::function<void(ISocket&)>& action) const;

    const Options m_options;
    std::atomic<bool> m_runsCalendar = m_options.runsCalendar;
    const engine::IDeviceClock& m_clock;
    mutable std::recursive_mutex m_lock;
    std::unique_ptr<Database> m_database;
    engine::Random m_chance;
    ContentFiles m_content;
    std::vector<Fault> m_faults;
    std::vector<OpenedSocket> m_sockets;
    std::map<std::string, int> m_callCounts;  // by method and path
};

}  // namespace stand_ins
