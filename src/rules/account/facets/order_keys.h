#pragma once

namespace account {

// Before a paid order's id, the tag under which the account notes that its goods were credited.
inline constexpr const char* k_creditedOrderPrefix = "ORDER_";

}  // namespace account
