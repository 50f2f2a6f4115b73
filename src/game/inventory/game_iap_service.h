#pragma once

#include <optional>
#include <string>

#include "kit/framework/services/service.h"

namespace inventory {

// What the device's store asks for a product.
struct StoreProduct {
    std::string IsoCurrencyCode;
    double LocalizedPrice = 0;
};

// The device's store.
class IGameIapService {
public:
    static constexpr const char* CurrencyCode_USD = "USD";

    virtual ~IGameIapService() = default;
    // None for what the store doesn't sell.
    virtual std::optional<StoreProduct> GetProduct(const std::string& productId) const = 0;
    // None without a rate between the two.
    virtual std::optional<double> ConvertCurrency(const std::string& originalType, double value,
                                                  const std::string& destinationType) const = 0;
};

// There is no store yet.
class GameIapService : public framework::IService, public IGameIapService {
public:
    std::optional<StoreProduct> GetProduct(const std::string&) const override { return {}; }
    std::optional<double> ConvertCurrency(const std::string&, double, const std::string&) const override { return {}; }
};

}  // namespace inventory
