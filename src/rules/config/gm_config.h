#pragma once

#include "kit/foundation/build/build_data.h"
#include "services/backend/core/contracts.h"
#include "services/backend/core/session_auth.h"

namespace config {

// What this game tells the backend about itself.
class GMConfig : public backend::IGMConfigProvider {
public:
    GMConfig(foundation::StoreVendor store, std::string applicationVersion) : m_store(store), m_version(std::move(applicationVersion)) {}

    std::string GameCode() const override { return "kq"; }
    // The player's language as HTTP writes it: "pt-BR". Live events bring their texts in it.
    std::string DefaultLanguage() const override;
    std::vector<std::string> FallbackLanguages() const override { return {}; }
    backend::VendorType Vendor() const override {
        return m_store == foundation::StoreVendor::GooglePlay ? backend::VendorType::Android : backend::VendorType::Amazon;
    }
    std::string ClientVersion() const override { return m_version; }
    std::string Scale() const override { return "x2"; }

private:
    foundation::StoreVendor m_store;
    std::string m_version;
};

// This game's requests carry their session in a header of the maker's own.
class ZendrySessionAuthFactory : public backend::SessionAuthFactory {
public:
    ZendrySessionAuthFactory() : SessionAuthFactory("X-Quorvel-Authorization") {}
};

}  // namespace config
