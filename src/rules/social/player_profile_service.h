#pragma once

#include "engine/base/ref.h"
#include "engine/base/waits.h"
#include "kit/framework/services/deferred_initialise_service.h"
#include "rules/account/game_account_provider.h"
#include "rules/social/brisa_profile.h"

namespace account {
class GameAccountPlayerProfile;
enum class ProfileDataTypeEnum;
struct SaveRemoteResult;
}  // namespace account

namespace backend {
class GMPlayerProfileService;
class PlayerLife;
}  // namespace backend

namespace engine {
class Value;
}

namespace promo_play {
struct PlayerProfileData;
}

namespace social {

class GameSocialService;
class IImageDownloader;

// Keeps the player's public profile in step with the account, and takes first name and picture from the partner account.
class PlayerProfileService : public engine::Living, public framework::IService {
public:
    PlayerProfileService(backend::GMPlayerProfileService& brisaProfileService, account::GameAccountProvider& accounts,
                         GameSocialService& gameSocialService, IImageDownloader& imageDownloader, backend::PlayerLife& player);

    const social::BrisaProfile& BrisaProfile() const { return m_brisaProfile; }
    // Sends the profile, and tells whether the backend has taken it. The first time in a run begins with what the backend holds.
    engine::Task<bool> TrySaveBrisaProfile();
    // What another player shows of himself; none while the backend can't be asked, or when he shows nothing.
    engine::Task<std::optional<social::BrisaProfile>> TryGetProfileOf(std::string playerId);
    // A player whose game is at the backend has a profile there too: nobody can sign in as one who lacks it.
    void OnSavedRemote(const account::SaveRemoteResult& result);
    // Sends what could not be sent before, with the game: another device may have gone on with that, and with the profile.
    void OnBackendReturned();

    // Asks the partner again for name and picture, if they have never come or the last request has failed.
    engine::Task<> RetrySocialProfileRequest();

private:
    void ForgetPlayer();
    void OnActiveAccountChanged(account::GameAccount& account);
    void OnProfileChanged(account::ProfileDataTypeEnum changed);
    void TakeFromAccount(account::ProfileDataTypeEnum part);
    // The profile as it is sent to the backend, for everybody to see: without first name or picture if the player doesn't show
    // them.
    engine::Value ProfileData() const;
    void OnSocialProfileRequestCompleted(bool success, engine::Maybe<const promo_play::PlayerProfileData> socialProfile);
    void AdoptBackendProfile(const engine::Value& data);
    void AdoptSocialProfile(const promo_play::PlayerProfileData& socialProfile);

    backend::GMPlayerProfileService& m_brisaProfileService;
    account::GameAccountProvider& m_gameAccountService;
    GameSocialService& m_gameSocialService;
    IImageDownloader& m_imageDownloaderService;
    engine::Ref<account::GameAccountPlayerProfile> m_playerProfile;
    social::BrisaProfile m_brisaProfile;
    int m_changes = 0;  // counts changes of the account's profile; a change during the first save wins over the backend's profile
    engine::TaskLock m_saving;
};

class DeferredPlayerProfileService : public framework::DeferredStepService {
public:
    explicit DeferredPlayerProfileService(PlayerProfileService& profiles)
        : DeferredStepService("deferred-player-profile-service-retry", "complete-deferred-player-profile-service-retry",
                              [&profiles] { return profiles.RetrySocialProfileRequest(); }) {}
};

}  // namespace social
