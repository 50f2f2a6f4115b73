#pragma once

#include "services/promo_play/promotional_play_adapter.h"
#include "services/promo_play/simulator/local_free_entries.h"
#include "services/promo_play/simulator/local_scratch_cards.h"

namespace engine {
class IDeviceClock;
}

namespace foundation {
class IFileSystem;
class IResourceLoader;
}  // namespace foundation

namespace promo_play {

// Sweepstakes on the device alone, for testers: its events, cards and prizes come from a configuration in JSON, and what the player
// has is kept in files. All but the event windows goes by the event that runs now, whatever was set as the working one.
class LocalPromotionalPlayAdaptor : public engine::Living, public IPromotionalPlayAdapter, public IEntryTokenSource {
public:
    // The address to which a simulated prize is said to go. It belongs to nobody.
    static constexpr const char* k_playerEmail = "player@example.invalid";

    struct Setup {
        const foundation::IFileSystem& fileSystem;
        const foundation::IResourceLoader& resources;
        const framework::ITimeProvider& timeProvider;
        foundation::IDataStoreManager& dataStoreManager;
        const engine::IDeviceClock& clock;  // times the simulated delay of the answers
        engine::Random& random;
    };

    explicit LocalPromotionalPlayAdaptor(Setup setup);

    // Loads a configuration. It replaces the whole of the one before, within the call. One that can't be read is logged and changes
    // nothing.
    engine::Task<> LoadFullConfigurationFromResource(std::string resourcePath);
    // Loads a configuration from a file; a missing one changes nothing.
    engine::Task<> LoadFullConfigurationFromFile(std::string configFilePath);
    engine::Task<> LoadFullConfigurationFromJson(std::string jsonString);
    engine::Task<> LoadFullConfiguration(std::optional<LocalPromotionalPlayConfiguration> config);
    // Adds or replaces events and collections, and leaves the rest of the configuration as it is.
    engine::Task<> MergeConfigurationFromJson(std::string jsonString);

    // The modes by which rewards are chosen. What is set here holds until the next configuration is loaded.
    PayoutMode GetPayoutMode() const { return Configuration().payoutMode; }
    void SetPayoutMode(PayoutMode mode) { Configuration().payoutMode = mode; }
    ItemSelectionMode GetEntryTokenSelectionMode() const { return Configuration().entryTokenSelectionMode; }
    void SetEntryTokenSelectionMode(ItemSelectionMode mode) { Configuration().entryTokenSelectionMode = mode; }
    ItemSelectionMode GetCollectableSelectionMode() const { return Configuration().collectableSelectionMode; }
    void SetCollectionSelectionMode(ItemSelectionMode mode) { Configuration().collectableSelectionMode = mode; }
    ItemSelectionMode GetInGameItemSelectionMode() const { return Configuration().inGameItemSelectionMode; }
    void SetInGameItemSelectionMode(ItemSelectionMode mode) { Configuration().inGameItemSelectionMode = mode; }

    // Lets every answer take a while, as a slow network would.
    void SetAsyncDelay(int milliseconds) { m_asyncDelay = engine::TimeSpan::Milliseconds(milliseconds); }
    void UnsetAsyncDelay() { m_asyncDelay.reset(); }

    void AddEntryTokens(int amount) override { m_events.AddEntryTokens(amount); }
    void ResetEntryTokens() { m_events.ResetEntryTokens(); }
    void ResetCollectionItems() { m_collections.ResetCollectionItems(); }
    void ResetPlayState() { m_cards.ResetPlayState(); }
    void ResetAmoeGranted() { m_freeEntries.ResetAmoeGranted(); }

    engine::Task<bool> Initialise() override;
    bool IsInitialised() const override { return m_initialised; }
    void SetEventId(const std::string& eventId) override { m_workingEventId = eventId; }
    std::string GetEventId() const override { return m_workingEventId; }

    engine::Task<Answer<bool>> IsEventInPreRegistration() override { return IsEventIn(&PromotionalPlayBaseInfo::IsInPreRegistration); }
    engine::Task<Answer<bool>> IsEventActive() override { return IsEventIn(&PromotionalPlayBaseInfo::IsActive); }
    engine::Task<Answer<bool>> IsEventInGracePeriod() override { return IsEventIn(&PromotionalPlayBaseInfo::IsInGracePeriod); }
    engine::Task<Answer<bool>> IsEventInAmoeCutoff() override { return IsEventIn(&PromotionalPlayBaseInfo::IsInAmoeCutoff); }
    engine::Task<RecordAnswer<PromotionalPlayEvent>> TryGetActiveEvent() override;
    engine::Task<RecordAnswer<PromotionalPlayBaseInfo>> TryGetEventInfo() override;
    engine::Task<Answer<int>> TryGetEntryTokenBalance() override;

    engine::Task<RecordAnswer<AMOEState>> TryGetAMOEStatus() override;
    engine::Task<RecordAnswer<AMOEState>> TryAMOERequest(std::string entryMethod) override;
    engine::Task<Answer<int>> TryGetNumberOfTokensGrantedPerAMOERequest() override;

    engine::Task<RecordAnswer<EventRedeemableSets>> TryGetActiveRedeemableSets() override;
    // Redeems the set with this RedeemableId.
    engine::Task<Answer<std::string>> TryInitiateRedemption(std::string redemptionItemId) override;

    engine::Task<RecordAnswer<EventCardState>> TryStartPlay() override;
    engine::Task<RecordAnswer<EventCardState>> TryGetEventCardState() override;
    engine::Task<RecordAnswer<ScratchResult>> TryScratch(int selectedSlot) override;

    engine::Task<RecordAnswer<engine::List<PromotionalBundle>>> TryGetPromotionalBundles() override;
    engine::Task<RecordAnswer<RestrictionsResponse>> TryGetPurchaseRestrictions() override;

    // These functions throw: the simulator approves no purchases, and has neither legal documents nor e-mail addresses.
    void SetIapProductIds(engine::List<std::string> productIds) override;
    engine::Task<RequestResult> TryApproveDocuments(engine::List<std::string> documents) override;
    std::optional<TermsAndConditionsResponse> TryGetCachedTermsAndConditionsResponse() const override;
    engine::Task<RequestResult> TryUpdateEmail(std::string email) override;

    // Both lists are always empty, as the simulator sends no requests.
    const engine::List<std::string>& GetTnvIds() const override { return m_noTexts; }
    const engine::List<std::string>& GetResponseBodies() const override { return m_noTexts; }

private:
    static std::optional<LocalPromotionalPlayConfiguration> ConfigFromJson(const std::string& jsonString);

    const LocalPromotionalPlayConfiguration& Configuration() const { return m_events.configuration; }
    LocalPromotionalPlayConfiguration& Configuration() { return m_events.configuration; }
    engine::Task<> AsyncDelay();
    engine::Task<Answer<bool>> IsEventIn(bool (PromotionalPlayBaseInfo::*phase)(engine::DateTime) const);

    const Setup m_setup;
    LocalEvents m_events;
    LocalCollections m_collections;
    LocalScratchCards m_cards;
    LocalFreeEntries m_freeEntries;
    const engine::List<std::string> m_noTexts;
    std::string m_workingEventId;
    std::optional<engine::TimeSpan> m_asyncDelay;
    bool m_initialised = false;
};

}  // namespace promo_play
