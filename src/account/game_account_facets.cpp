#include "account/game_account_facets.h"

#include "foundation/account/base_data.h"

namespace account {

namespace {

constexpr const char* k_avatarNameKey = "AvatarName";
constexpr const char* k_socialPictureUrlKey = "SocialPictureUrl";
constexpr const char* k_boardTokenKey = "BoardToken";
constexpr const char* k_fullLevelIndexKey = "MGP_LevelIndex";

}  // namespace

std::string GameAccountPlayerProfile::GetAvatarName() const {
    const std::string name = m_account.Strings().GetValueOrDefault(k_avatarNameKey);
    return name.empty() ? k_defaultAvatarName : name;
}

void GameAccountPlayerProfile::SetAvatarName(std::string avatarName) {
    m_account.Strings().Set(k_avatarNameKey, std::move(avatarName));
    ProfileChangedEvent.Raise(ProfileDataTypeEnum::Avatar);
}

std::string GameAccountPlayerProfile::GetSocialPictureUrl() const { return m_account.Strings().GetValueOrDefault(k_socialPictureUrlKey); }

void GameAccountPlayerProfile::SetSocialPictureUrl(std::string pictureUrl) {
    m_account.Strings().Set(k_socialPictureUrlKey, std::move(pictureUrl));
}

std::string GameAccountPlayerToken::GetTokenName() const { return m_account.Strings().GetValueOrDefault(k_boardTokenKey); }

void GameAccountPlayerToken::SetTokenName(std::string tokenName) {
    m_account.Strings().Set(k_boardTokenKey, std::move(tokenName));
    TokenChangedEvent.Raise();
}

MatchGameProgress::MatchGameProgress(foundation::IBufferedDataProvider& account) : m_account(account) {
    m_account.Ints().ValueChangedEvent.Add(this, &MatchGameProgress::OnValueChanged);
    m_levelIndex = m_account.Ints().TryGetValue(k_fullLevelIndexKey).value_or(k_startingLevelIndex);
}

void MatchGameProgress::SetLevelIndex(int levelIndex) {
    m_account.Ints().Set(k_fullLevelIndexKey, std::max(levelIndex, k_startingLevelIndex));
}

// Whoever writes it: the account may have been changed by the backend.
void MatchGameProgress::OnValueChanged(const std::string& key, const int& value) {
    if (key != k_fullLevelIndexKey) return;
    m_levelIndex = value;
    LevelIndexChangedEvent.Raise(value);
}

}  // namespace account
