#pragma once

#include <string_view>

namespace engine {
class Screen;
}

namespace debug {

// Hands a report, or as much of its end as a mail takes, to the program in which the tester writes his mails; whom it is for he knows
// himself. False, with a warning, when there is none.
bool OpenMailReport(engine::Screen& screen, std::string_view subject, std::string_view body);

}  // namespace debug
