/*
 * Registers ZendryAuthWebviewController with the engine's type registry through a static object.
 */
#include "services/promo_play/zendry_auth_webview_controller.h"

#include "engine/data/type_registry.h"

namespace promo_play {

static const engine::Registered<ZendryAuthWebviewController> s_authWebviewController;

}  // namespace promo_play
