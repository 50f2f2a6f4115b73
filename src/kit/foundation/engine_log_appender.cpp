/*
 * Passes the entries of log4cxx on to the engine's own log. The text is the plain message or,
 * where a layout is set, what the layout makes of it; NormaliseLogLevel then helps to pick the
 * engine's level.
 */
#include "kit/foundation/engine_log_appender.h"

#include <log4cxx/layout.h>
#include <log4cxx/level.h>
#include <log4cxx/spi/loggingevent.h>

#include "engine/base/log.h"

using foundation::EngineLogAppender;
IMPLEMENT_LOG4CXX_OBJECT(EngineLogAppender)

namespace foundation {

LogLevel EngineLogAppender::NormaliseLogLevel(int libraryLevel) {
    using log4cxx::Level;
    // Values between two levels round down: 35000 lies between WARN at 30000 and ERROR at 40000
    // and becomes Warn. Fatal counts as Error.
    if (libraryLevel < Level::INFO_INT) return LogLevel::Verbose;
    if (libraryLevel < Level::WARN_INT) return LogLevel::Info;
    if (libraryLevel < Level::ERROR_INT) return LogLevel::Warn;
    return libraryLevel < Level::OFF_INT ? LogLevel::Error : LogLevel::Off;
}

void EngineLogAppender::append(const log4cxx::spi::LoggingEventPtr& event, log4cxx::helpers::Pool& pool) {
    std::string text = event->getRenderedMessage();
    if (const log4cxx::LayoutPtr layout = getLayout()) {
        // Emptied first, so a layout that appends doesn't repeat the message.
        text.clear();
        layout->format(text, event, pool);
    }
    switch (NormaliseLogLevel(event->getLevel()->toInt())) {
        case LogLevel::Off: break;
        case LogLevel::Error: engine::WriteLog(engine::LogLevel::Error, text); break;
        case LogLevel::Warn: engine::WriteLog(engine::LogLevel::Warning, text); break;
        // Verbose entries land here too and are written as Info.
        default: engine::WriteLog(engine::LogLevel::Info, text);
    }
}

}  // namespace foundation
