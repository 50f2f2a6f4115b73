#pragma once

#include <log4cxx/appenderskeleton.h>

#include "kit/foundation/log_configuration.h"

namespace foundation {

namespace helpers = log4cxx::helpers;  // the library's macros need it

// Brings the lines of the logging library to the console log. Configurations name it.
class EngineLogAppender : public log4cxx::AppenderSkeleton {
public:
    DECLARE_LOG4CXX_OBJECT(EngineLogAppender)
    BEGIN_LOG4CXX_CAST_MAP()
    LOG4CXX_CAST_ENTRY(EngineLogAppender)
    LOG4CXX_CAST_ENTRY_CHAIN(log4cxx::AppenderSkeleton)
    END_LOG4CXX_CAST_MAP()

    void close() override {}
    bool requiresLayout() const override { return false; }

    static LogLevel NormaliseLogLevel(int libraryLevel);

protected:
    void append(const log4cxx::spi::LoggingEventPtr& event, log4cxx::helpers::Pool& pool) override;
};

}  // namespace foundation
