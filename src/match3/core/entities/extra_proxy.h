#pragma once

#include "engine/assets/asset.h"

namespace match3 {

// Base of the extra settings of a special, a behaviour or a view. Whoever reads them asks for the type it needs.
class ExtraProxySO : public engine::Asset {};

}  // namespace match3
