#pragma once

#include <string>
#include <string_view>

namespace backend {

// Whether a header, a member or a parameter of this name lets somebody in.
bool IsSecretName(std::string_view name);

// A text as testers may see it: the secrets in it, be it JSON, a form, an address or a text that holds one, are stars.
std::string MaskSecrets(std::string_view text);

}  // namespace backend
