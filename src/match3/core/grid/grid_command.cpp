/*
 * Writes a command's result as text; the doubled braces in the format string come out as single
 * ones.
 */
#include "match3/core/grid/grid_command.h"

#include <fmt/core.h>

namespace match3 {

std::string ProcessGridCommandResult::ToText() const {
    const auto text = [](bool flag) { return flag ? "True" : "False"; };
    return fmt::format("ProcessGridCommandResult {{ CommandActioned = {}, ConsumeMove = {} }}", text(commandActioned), text(consumeMove));
}

}  // namespace match3
