/*
 * Registers SharedLoadingMono with the type registry when the program's static objects are
 * initialised.
 */
#include "kit/presentation/shared_ui/shared_loading_mono.h"

#include "engine/data/type_registry.h"

namespace presentation {

namespace {

const engine::Registered<SharedLoadingMono> s_sharedLoading;

}  // namespace

}  // namespace presentation
