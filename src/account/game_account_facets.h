#pragma once

#include <string>

#include "engine/base/listeners.h"

namespace foundation {
class IBufferedDataProvider;
}

namespace account {

enum class ProfileDataTypeEnum { Avatar, Name };

// What the player shows to others.
class GameAccountPlayerProfile : public engine::Living {
public:
    static constexpr const char* k_defaultAvatarName = "Hotel";

    explicit GameAccountPlayerProfile(foundation::IBufferedDataProvider& account) : m_account(account) {}

    engine::Listeners<ProfileDataTypeEnum> ProfileChangedEvent;

    std::string GetAvatarName() const;
    void SetAvatarName(std::string avatarName);
    // Empty without a linked account of a social network.
    std::string GetSocialPictureUrl() const;
    void SetSocialPictureUrl(std::string pictureUrl);

private:
    foundation::IBufferedDataProvider& m_account;
};

// The figure with which the player moves over the board.
class GameAccountPlayerToken : public engine::Living {
public:
    explicit GameAccountPlayerToken(foundation::IBufferedDataProvider& account) : m_account(account) {}

    engine::Listeners<> TokenChangedEvent;

    // Empty until one is chosen.
    std::string GetTokenName() const;
    void SetTokenName(std::string tokenName);

private:
    foundation::IBufferedDataProvider& m_account;
};

// The level that the player comes to next; the first is 1.
class MatchGameProgress : public engine::Living {
public:
    static constexpr int k_startingLevelIndex = 1;

    explicit MatchGameProgress(foundation::IBufferedDataProvider& account);

    engine::Listeners<int> LevelIndexChangedEvent;

    int GetLevelIndex() const { return m_levelIndex; }
    void SetLevelIndex(int levelIndex);

private:
    void OnValueChanged(const std::string& key, const int& value);

    foundation::IBufferedDataProvider& m_account;
    int m_levelIndex = k_startingLevelIndex;
};

}  // namespace account
