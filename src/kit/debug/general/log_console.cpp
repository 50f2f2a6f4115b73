#include "kit/debug/general/log_console.h"

#include <fmt/core.h>

#include "engine/app/device_clock.h"
#include "engine/app/engine.h"
#include "engine/app/folders.h"
#include "engine/assets/assets.h"
#include "engine/base/enum_names.h"
#include "engine/base/text.h"
#include "engine/data/fields.h"
#include "engine/data/type_registry.h"
#include "engine/draw/text/label.h"
#include "engine/platform/files.h"
#include "engine/scene/scene_object.h"
#include "kit/debug/mail_report.h"
#include "kit/debug/menu_note.h"
#include "kit/foundation/build/build_data.h"

namespace debug {

namespace {

const engine::Registered<LogConsole> s_logConsole;

constexpr std::size_t k_keptLines = 5000;
constexpr std::size_t k_shownLines = 40;

}  // namespace

void LogConsole::Describe(engine::Fields& f) { f("Text", m_text)("Hide", &LogConsole::Hide)("CopyLogs", &LogConsole::CopyLogs); }

void LogConsole::Initialise(const Options& options) {
    if (options.savesAllLines) {
        const std::lock_guard lock(m_lock);
        m_file.open(GetEngine().GetFolders().Cache() + "/Log.txt");
    }
    if (!options.appearsOnError) return;
    m_hasNewError = false;
    GetEngine().Loop().Watch([console = engine::Ref(this)] {
        if (console && console->m_hasNewError.exchange(false)) console->Object().SetActive(true);
        return !console;
    });
}

void LogConsole::OnLogLine(engine::LogLevel level, std::string_view line) {
    const std::lock_guard lock(m_lock);
    m_lines.push_back(fmt::format("{} {}", engine::EnumName(level), line));
    if (m_lines.size() > k_keptLines) m_lines.pop_front();
    if (m_file.is_open()) m_file << m_lines.back() << std::endl;
    m_hasNewLines = true;
    if (level == engine::LogLevel::Error) m_hasNewError = true;
}

std::string LogConsole::LastLines(std::size_t count) const {
    const std::lock_guard lock(m_lock);
    return engine::Join(std::ranges::subrange(m_lines.end() - static_cast<std::ptrdiff_t>(std::min(count, m_lines.size())), m_lines.end()),
                        "\n");
}

std::string LogConsole::Log() const { return LastLines(k_keptLines); }

void LogConsole::OnUpdate() {
    if (m_hasNewLines.exchange(false)) m_text->SetText(LastLines(k_shownLines));
}

void LogConsole::SendLogs() {
    OpenMailReport(GetEngine().GetScreen(), foundation::Build::Data(GetEngine().GetAssets())->ApplicationIdentifier() + " log", Log());
}

void LogConsole::CopyLogs() { MenuNote::Copy(GetEngine(), Log()); }

void LogConsole::SaveLogs() {
    const std::string file = fmt::format("{}/Log_{}.txt", GetEngine().GetFolders().Cache(), GetEngine().Clock().UtcNow().ticks);
    engine::WriteFile(file, Log());
    engine::WriteLog(engine::LogLevel::Info, "Saved the log to " + file);
    MenuNote::Show(GetEngine().GetStage(), "Saved the log to " + file);
}

void LogConsole::Hide() { Object().SetActive(false); }

}  // namespace debug
