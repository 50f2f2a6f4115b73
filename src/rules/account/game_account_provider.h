#pragma once

#include "kit/foundation/account/account_service.h"

namespace account {

class GameAccount;

// Knows the active account and tells when another one takes its place.
using GameAccountProvider = foundation::AccountService<GameAccount>;

}  // namespace account
