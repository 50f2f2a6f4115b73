#pragma once

#include <array>
#include <cstdint>
#include <optional>
#include <string>
#include <vector>

#include "engine/base/ordered.h"
#include "engine/base/ref.h"
#include "services/backend/core/responses.h"

namespace backend {

struct ConsentCategory {
    static constexpr const char* TARGETED_SALES = "targeted-sales";
    static constexpr const char* TERMS_OF_SERVICE = "terms-of-service";
    static constexpr const char* TARGETED_ADS = "targeted-ads";
    static constexpr const char* PUSH_NOTIFICATIONS = "push-notifications";
    static constexpr const char* ZENDRY_TERMS_OF_SERVICE = "zendry-terms-of-service";
    static constexpr const char* ZENDRY_PRIVACY_POLICY = "zendry-privacy-policy";
    static constexpr std::array ALL{TARGETED_SALES,     TERMS_OF_SERVICE,        TARGETED_ADS,
                                    PUSH_NOTIFICATIONS, ZENDRY_TERMS_OF_SERVICE, ZENDRY_PRIVACY_POLICY};
};

enum class ConsentType { Unset, Given, Denied, Expired };

// One answer of the player, as the device keeps it.
struct ConsentTypeData {
    static constexpr const char* k_unsetVersion = "unset";

    std::uint64_t ConsentTimestamp = 0;  // when the player last answered in any category
    backend::ConsentType ConsentType{};
    std::string ConsentVersion = k_unsetVersion;  // of the terms that were answered
    bool SavedOffline = false;                    // the backend hasn't confirmed it

    bool IsOwed() const { return SavedOffline && (ConsentType == ConsentType::Given || ConsentType == ConsentType::Denied); }
    void Describe(engine::Fields& f);
    bool operator==(const ConsentTypeData&) const = default;
};

using ConsentsByCategory = engine::OrderedMap<std::string, ConsentTypeData>;

struct ConsentTypeDataStoreResponse {
    backend::ConsentType ConsentType{};
    std::string ConsentVersion;
    bool Error = false;  // true when the device knows no such category
};

// One answer of the player, as the backend keeps it.
struct ConsentListItem {
    std::string timestamp;
    std::string consentVersion;
    std::vector<GenericLink> links;  // the links to the terms
    std::string service;             // the category that was answered
    std::string consentGiven;        // "true" or "false"

    // When the answer was given; 0 when it has no time that can be read.
    std::uint64_t Time() const;
    void Describe(engine::Fields& f);
    bool operator==(const ConsentListItem&) const = default;
};

struct ConsentsListModel : BaseResponse {
    static constexpr const char* k_contentType = "application/vnd.quorvel.player-summary.consent-list.v2+json";

    std::vector<ConsentListItem> requiredConsents;

    // The address of the link `rel` of the consent `service`; empty when there is none.
    std::string GetLinkByServiceAndRel(std::string_view service, std::string_view rel) const;
    void Describe(engine::Fields& f);
};

engine::Maybe<const ConsentListItem> FindConsent(const std::vector<ConsentListItem>& items, std::string_view service);

enum class MergeType { None, LocalOutdated, LocalAndRemoteOutdated, RemoteOutdated };

struct ConsentValue {
    MergeType Type{};
    ConsentTypeData Data;
    bool AskPlayer = false;
};

// What a comparison of the device's answers with the backend's has found, category by category.
struct ConsentMergeOperation {
    engine::OrderedMap<std::string, ConsentValue> consents;
    std::vector<ConsentListItem> remote;
    engine::OrderedMap<std::string, std::uint64_t> localTime;
    engine::OrderedMap<std::string, std::uint64_t> remoteTime;

    explicit ConsentMergeOperation(const ConsentsByCategory& local);

    ConsentsByCategory GetData(bool isOffline) const;
    MergeType GetFinalMergeType() const;
    bool GetFinalAskPlayer() const;
    std::uint64_t GetLargestLocalTimestamp() const;
    std::uint64_t GetLargestRemoteTimestamp() const;
};

struct GDPRRemovalResponse : BaseResponse {
    static constexpr const char* k_contentType = "application/vnd.quorvel.gdpr-service.removal-request.v1+json";

    struct Id {
        std::string id;  // the id of the removal request that the backend has opened

        void Describe(engine::Fields& f);
    } data;

    void Describe(engine::Fields& f);
};

}  // namespace backend
