#pragma once

#include <optional>
#include <string>

#include "engine/base/date_time.h"
#include "engine/base/list.h"

namespace engine {
class Fields;
}

// An event as the partner's configurator is told of it.
namespace qa {

struct TokenConfig {
    int amount = 0;  // in hundredths
    std::string tokenType;

    void Describe(engine::Fields& f);
};

struct PrizePool {
    int amount = 0;
    std::string currencyCode;

    void Describe(engine::Fields& f);
};

struct PromotionalBundleConfig {
    std::string bundleId;
    engine::List<TokenConfig> grants;

    void Describe(engine::Fields& f);
};

struct LegalDocumentConfig {
    bool approvalRequired = true;
    std::string documentId, documentPath, documentTag, documentTitle, documentType;
    std::string documentVersion = "1.0";
    std::string summaryPath;

    static LegalDocumentConfig TermsAndConditions();
    static LegalDocumentConfig PrivacyPolicy();

    void Describe(engine::Fields& f);
};

struct EventConfig {
    std::string eventId;
    std::string eventName = "Brisa Test Event2";
    engine::DateTime eventStartsAt;
    engine::DateTime eventEndsAt;  // until when there are free entries
    engine::List<TokenConfig> miniGameCost;
    PrizePool prizePool;
    std::string tumblingWindowDuration;
    engine::List<TokenConfig> tumblingWindowGrantsLimit, grantsOnEventEntry, amoeGrantsPerEntry;
    // The periods after the event. Each begins when the one before ends.
    std::string tokenUseGracePeriod, redeemPrizeGracePeriod, removeDataGracePeriod;
    engine::List<PromotionalBundleConfig> promotionalBundles;
    std::string type = "testParcelloConfigurationRequest";
    engine::List<LegalDocumentConfig> legalDocuments;
    std::string preEventDuration;
    std::string brandId = "QX7";

    void Describe(engine::Fields& f);
};

struct FetchedEventConfig {
    std::string eventId;

    void Describe(engine::Fields& f);
};

// A length of time in ISO 8601, in hours and smaller units: "PT1H30M". None for a negative one.
std::optional<std::string> TryGetDurationAsDurationString(std::int64_t seconds);

}  // namespace qa
