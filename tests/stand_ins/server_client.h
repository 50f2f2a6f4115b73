#pragma once

#include <gtest/gtest.h>

#include "fake_clock.h"
#include "stand_ins/server/server.h"
#include "temp_folder.h"

// A server without any content, and players who speak to it in plain JSON.
class ServerTest : public testing::Test {
protected:
    using Value = engine::Value;
    using Answer = stand_ins::Answer;
    using Headers = stand_ins::Headers;

    struct Player {
        Value login;
        std::string id, token;
    };

    ServerTest() { Restart(); }

    // emplace closes the old server before the new one opens the same folder, so stored data
    // survives and two servers never share it.
    void Restart() { server.emplace(stand_ins::Server::Options{.dataFolder = folder.Path(), .seed = 1}, clock); }

    static Headers SentAs(std::string_view mediaTypeName) { return {{"Content-Type", stand_ins::MediaType(mediaTypeName)}}; }
    static Value JsonOf(const Answer& answer) { return engine::ParseJson(answer.body); }

    Answer Ask(const Player& player, std::string method, std::string target, Headers headers = {}, std::string body = {}) {
        // A Player without a token sends neither header, so an empty one speaks as nobody.
        if (!player.token.empty())
            headers.insert(headers.end(), {{"X-Quorvel-Authorization", "Bearer " + player.token}, {"X-Game-Code", "kq"}});
        return server->Handle({std::move(method), std::move(target), std::move(headers), std::move(body)});
    }

    // Logs a player in. `furtherMembers` is appended to the request's JSON, and so begins with a comma.
    Player LogIn(const Player& as = {}, const std::string& furtherMembers = {}) {
        const Value login = JsonOf(Ask(as, "POST", "/players/login", SentAs("players.login.v1"),
                                       R"({"game-code": "kq", "version": "1.0.0", "platform": "android")" + furtherMembers + "}"));
        return {login, stand_ins::RequiredText(login, "player-id"), stand_ins::RequiredText(login, "session-token")};
    }

    // The clock and the folder are declared before the server that uses them, and so outlive it.
    FakeClock clock;
    const TempFolder folder;
    std::optional<stand_ins::Server> server;
};
