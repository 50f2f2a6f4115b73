#include "partner/zendry_auth_webview_controller.h"

#include "engine/data/type_registry.h"

namespace partner {

static const engine::Registered<ZendryAuthWebviewController> s_authWebviewController;

}  // namespace partner
