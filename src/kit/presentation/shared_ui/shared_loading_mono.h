#pragma once

#include "kit/presentation/shared_ui/shared_ui_service.h"

namespace presentation {

// The elements that the start-up scene shares among its screens.
enum class SharedLoadingTypes { LoadingLabel };

class SharedLoadingMono : public SharedUIMono<SharedLoadingTypes> {};

}  // namespace presentation
