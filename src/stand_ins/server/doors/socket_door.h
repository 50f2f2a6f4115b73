#pragma once

#include <memory>
#include <string>

namespace stand_ins {

class Server;

// The server over HTTP and WebSocket, on 127.0.0.1 only and on a thread of its own.
class SocketDoor {
public:
    // Opens the door at that port; for 0 the system picks one. Throws when the port is taken.
    SocketDoor(Server& server, int port);
    ~SocketDoor();

    // Limits how quickly the server takes in what is sent, over connections that are made from now on.
    void SetUplink(std::size_t bytesPerSecond);

    // The server's address: "http://127.0.0.1:PORT".
    std::string Address() const;

private:
    class Listener;
    std::unique_ptr<Listener> m_listener;
};

}  // namespace stand_ins
