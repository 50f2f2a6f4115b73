#pragma once

#include <atomic>
#include <deque>
#include <fstream>
#include <mutex>

#include "engine/base/log.h"
#include "engine/base/ref.h"
#include "engine/scene/component.h"

namespace engine {
class Label;
}

namespace debug {

// The log over the game, for testers who have no terminal. It listens while it is hidden too.
class LogConsole : public engine::Component, public engine::IUpdated, private engine::ILogListener {
public:
    struct Options {
        bool appearsOnError = false;
        bool savesAllLines = false;  // in a file beside the caches
    };
    void Initialise(const Options& options);

    // All lines that the console still has.
    std::string Log() const;
    // Sends the lines in a mail.
    void SendLogs();
    void CopyLogs();
    void SaveLogs();
    void Hide();

    void OnUpdate() override;
    void Describe(engine::Fields& f) override;

protected:
    void OnCreated() override { engine::AddLogListener(*this); }
    void OnDestroyed() override { engine::RemoveLogListener(*this); }

private:
    // A new line, which may come from any thread.
    void OnLogLine(engine::LogLevel level, std::string_view line) override;
    std::string LastLines(std::size_t count) const;

    engine::Ref<engine::Label> m_text;
    mutable std::mutex m_lock;  // guards the next two members
    std::deque<std::string> m_lines;
    std::ofstream m_file;
    std::atomic<bool> m_hasNewLines = true;
    std::atomic<bool> m_hasNewError = false;
};

}  // namespace debug
