#pragma once

#include "app/qa/content/findings.h"

namespace qa {

// Tells which numbers in the data are out of their bounds. Whatever isn't in the table of numbers.cpp must be 0 or more.
void CheckNumbers(const Value& data, Problems& problems);

}  // namespace qa
