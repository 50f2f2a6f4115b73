#pragma once

#include <array>

// The shipped hosts that the stand-in answers for. Links name these and never the port, which changes from run to run.
namespace stand_ins::hosts {

constexpr const char* k_api = "https://api.dev.quorvel.invalid";
constexpr const char* k_sockets = "wss://ws.dev.quorvel.invalid";
constexpr const char* k_exchangeRates = "https://exchange-rates.dev.quorvel.invalid";
constexpr const char* k_content = "https://content.quorvel.invalid";
constexpr const char* k_pages = "https://pages.quorvel.invalid";
constexpr const char* k_partnerApi = "https://api.zendry.invalid";
constexpr const char* k_partnerAuth = "https://auth.zendry.invalid";

constexpr std::array k_all = {k_api, k_sockets, k_exchangeRates, k_content, k_pages, k_partnerApi, k_partnerAuth};

}  // namespace stand_ins::hosts
