#pragma once

#include "engine/base/list.h"
#include "engine/base/listeners.h"
#include "engine/base/ref.h"

// Words that the whole puzzle engine uses. Events are public members: whoever wants to hear of something adds itself,
// and only the owner raises them.
namespace match3 {

using engine::List;
using engine::Listeners;
using engine::Maybe;

}  // namespace match3
