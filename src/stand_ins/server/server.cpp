#include "stand_ins/server/server.h"

#include <filesystem>
#include <fmt/core.h>

#include "engine/app/device_clock.h"
#include "engine/base/undo.h"
#include "kit/foundation/codecs/http_date.h"

namespace stand_ins {

namespace {

constexpr const char* k_clockSwitch = "clock-ahead-seconds";

const RouteArea s_serverItself([](Routes& routes) {
    routes.Tables(R"(
        CREATE TABLE IF NOT EXISTS switches (name TEXT PRIMARY KEY, value TEXT NOT NULL);
        CREATE TABLE IF NOT EXISTS starts (number INTEGER PRIMARY KEY))");
    routes.Switch(k_clockSwitch, 0, "How far the server's clock is ahead of this machine's");
});

std::string PathOf(const Request& request) { return request.target.substr(0, request.target.find('?')); }

const Routes::SwitchInfo& DeclaredSwitch(const std::string& name) {
    const auto found = Routes::All().Switches().find(name);
    if (found == Routes::All().Switches().end()) throw engine::DataError("There is no switch called " + name);
    return found->second;
}

}  // namespace

Server::Server(Options options, const engine::IDeviceClock& clock)
    : m_options(std::move(options)),
      m_clock(clock),
      m_chance(m_options.seed),
      m_content(*this, m_options.contentFolder, m_options.dataFolder) {}

Server::~Server() = default;

Answer Server::Handle(const Request& request) {
    return Serve(request, [&] {
        const Routes::Match match = Routes::All().Find(request.method, PathOf(request));
        if (!match.route->handler) throw Refusal(426, "This address takes a WebSocket");
        Call call(*this, request, match.arguments);
        return match.route->handler(call);
    });
}

Answer Server::Serve(const Request& request, const std::function<Answer()>& route) {
    const std::lock_guard hold(m_lock);
    ++m_callCounts[request.method + " " + PathOf(request)];
    const Fault fault = TakeFault(request);
    Answer answer = Answer::Error(fault.status, "A tester wanted this call to fail");
    if (!fault.body.empty()) answer.body = fault.body;
    if (fault.status == 0 && fault.delivery.trouble != Trouble::Silence) answer = Transact(request, route);
    answer.delivery = fault.delivery;
    if (fault.change) fault.change(answer);
    return answer;
}

Answer Server::Transact(const Request& request, const std::function<Answer()>& route) {
    try {
        Db().Run("BEGIN IMMEDIATE");
        engine::Undo rollBack([this] { Db().Run("ROLLBACK"); });
        Answer answer = route();
        answer.headers.emplace_back("Date", foundation::HttpDateText(Now()));
        Db().Run("COMMIT");
        rollBack.Dismiss();
        return answer;
    } catch (const Refusal& refusal) {
        return refusal.answer;
    } catch (const engine::DataError& error) {
        return Answer::Error(422, error.what());
    } catch (...) {
        engine::LogCurrentError(fmt::format("Stand-in server, {} {}", request.method, PathOf(request)));
        return Answer::Error(500, "See the server's log");
    }
}

Answer Server::OpenSocket(const Request& request, ISocket& socket) {
    return Serve(request, [&] {
        const Routes::Match match = Routes::All().Find(Routes::k_socketMethod, PathOf(request));
        Call call(*this, request, match.arguments);
        m_sockets.push_back({&socket, request, match, match.route->admit(call)});
        return Answer{.status = 101};
    });
}

void Server::HearSocket(ISocket& socket, const std::string& text) {
    const std::lock_guard hold(m_lock);
    const auto opened = std::ranges::find(m_sockets, &socket, &OpenedSocket::socket);
    if (opened == m_sockets.end() || !opened->match.route->hear) return;
    const Answer answer = Transact(opened->request, [&] {
        Call call(*this, opened->request, opened->match.arguments);
        opened->match.route->hear(call, socket, text);
        return Answer{};
    });
    if (answer.status != 200) socket.Close();
}

void Server::SocketClosed(ISocket& socket) {
    const std::lock_guard hold(m_lock);
    std::erase_if(m_sockets, [&](const OpenedSocket& opened) { return opened.socket == &socket; });
}

int Server::ForEachSocket(const std::string& channel, const std::function<void(ISocket&)>& action) const {
    const std::lock_guard hold(m_lock);
    int count = 0;
    for (const OpenedSocket& opened : m_sockets) {
        if (opened.channel != channel) continue;
        action(*opened.socket);
        ++count;
    }
    return count;
}

int Server::Push(const std::string& channel, const std::string& text) {
    return ForEachSocket(channel, [&](ISocket& socket) { socket.Send(text); });
}

int Server::CloseSockets(const std::string& channel) {
    return ForEachSocket(channel, [](ISocket& socket) { socket.Close(); });
}

int Server::CountSockets(const std::string& channel) const {
    return ForEachSocket(channel, [](ISocket&) {});
}

void Server::MoveClock(engine::TimeSpan by) {
    const std::lock_guard hold(m_lock);
    SetSwitch(k_clockSwitch, Switch(k_clockSwitch).AsNumber() + by.TotalSeconds());
}

void Server::AddFault(Fault fault) {
    const std::lock_guard hold(m_lock);
    if (fault.times != 0) m_faults.push_back(std::move(fault));
}

void Server::ClearFaults() {
    const std::lock_guard hold(m_lock);
    m_faults.clear();
}

Fault Server::TakeFault(const Request& request) {
    // calls to the stand-in itself never fail, so that a tester can always take a fault back
    if (request.target.starts_with("/stand-in/")) return {};
    const auto fault = std::ranges::find_if(m_faults, [&](const Fault& candidate) {
        return request.target.starts_with(candidate.path) && (candidate.method.empty() || candidate.method == request.method);
    });
    if (fault == m_faults.end()) return {};
    const Fault taken = *fault;
    if (fault->times > 0 && --fault->times == 0) m_faults.erase(fault);
    return taken;
}

void Server::SetSwitch(const std::string& name, const Value& value) {
    const std::lock_guard hold(m_lock);
    if (DeclaredSwitch(name).initial.IsNumber() && !value.IsNumber()) throw engine::DataError(name + " takes a number");
    Db().Run("REPLACE INTO switches VALUES (?, ?)", {name, engine::WriteJson(value)});
}

Value Server::Switch(const std::string& name) {
    const std::lock_guard hold(m_lock);
    const auto set = Db().First("SELECT value FROM switches WHERE name = ?", {name});
    return set ? set->Json("value") : DeclaredSwitch(name).initial;
}

int Server::CountCalls(std::string_view method, std::string_view path) const {
    const std::lock_guard hold(m_lock);
    const std::string start = fmt::format("{} {}", method, path);
    int count = 0;
    for (const auto& [call, times] : m_callCounts) count += call.starts_with(start) ? times : 0;
    return count;
}

engine::DateTime Server::Now() { return m_clock.UtcNow() + engine::TimeSpan::Seconds(Switch(k_clockSwitch).AsNumber()); }

Database& Server::Db() {
    const std::lock_guard hold(m_lock);
    if (m_database) return *m_database;
    std::filesystem::create_directories(m_options.dataFolder);
    auto database = std::make_unique<Database>(m_options.dataFolder + "/server.sqlite");
    database->Run("BEGIN IMMEDIATE");
    for (const Database::Sql& script : Routes::All().Tables()) database->RunScript(script);
    // A restart with the same seed must not hand out the same ids again.
    const std::int64_t start = database->First("INSERT INTO starts DEFAULT VALUES RETURNING number")->Integer("number");
    m_chance.Seed(engine::Random(m_options.seed).Bits() ^ engine::Random(~static_cast<std::uint64_t>(start)).Bits());
    database->Run("COMMIT");
    m_database = std::move(database);
    return *m_database;
}

engine::Random& Server::Chance() {
    Db();  // seeds m_chance when it opens the database
    return m_chance;
}

std::string Server::NewId(int digits) {
    std::string id;
    for (int i = 0; i < digits; ++i) id += "0123456789abcdef"[Chance().Int(16)];
    return id;
}

}  // namespace stand_ins
