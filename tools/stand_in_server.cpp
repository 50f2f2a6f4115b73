// Runs the stand-in server alone, so that several players can meet on it: see src/stand_ins/README.md.

#include <csignal>
#include <iostream>
#include <random>

#include "engine/app/device_clock.h"
#include "engine/base/text.h"
#include "stand_ins/server/doors/socket_door.h"
#include "stand_ins/server/server.h"

namespace {

constexpr const char* k_help = R"(Plays the game's backend and the partner on 127.0.0.1, until it is interrupted.
  --data FOLDER     keeps its state here
  --port N          else the system picks one
  --content FOLDER  serves this in place of the project's stand_in_content/
)";

struct Arguments {
    stand_ins::Server::Options options{
        .contentFolder = stand_ins::ContentFiles::ProjectFolder(), .seed = std::random_device()(), .runsCalendar = true};
    int port = 0;
};

std::optional<Arguments> Read(int count, char** texts) {
    Arguments arguments;
    for (int i = 1; i + 1 < count; i += 2) {
        const std::string name = texts[i], value = texts[i + 1];
        if (name == "--data") {
            arguments.options.dataFolder = value;
        } else if (name == "--content") {
            arguments.options.contentFolder = value;
        } else if (name == "--port") {
            arguments.port = engine::ParseInt(value).value_or(-1);
        } else {
            return {};
        }
    }
    if (count % 2 == 0 || arguments.options.dataFolder.empty() || arguments.port < 0 || arguments.port > 65535) return {};
    return arguments;
}

}  // namespace

int main(int count, char** texts) {
    const std::optional<Arguments> arguments = Read(count, texts);
    if (!arguments) {
        std::cerr << k_help;
        return 2;
    }
    sigset_t endings;
    sigemptyset(&endings);
    sigaddset(&endings, SIGINT);
    sigaddset(&endings, SIGTERM);
    pthread_sigmask(SIG_BLOCK, &endings, nullptr);
    const bool hasServed = engine::Guarded("stand_in_server", [&] {
        const engine::DeviceClock clock;
        stand_ins::Server server(arguments->options, clock);
        server.Db();  // opens the database, so that a folder that can't be used is reported now
        const stand_ins::SocketDoor door(server, arguments->port);
        std::cout << door.Address() << std::endl;
        int signal = 0;
        sigwait(&endings, &signal);
    });
    return hasServed ? 0 : 1;
}
