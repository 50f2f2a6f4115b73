#pragma once

#include <optional>
#include <string>
#include <string_view>

#include "engine/base/listeners.h"

namespace board {
class IBoardInfo;
}

namespace foundation {
class IBufferedDataProvider;
}

namespace social {
struct PlayerName;
class PlayerNameProviderService;
}  // namespace social

namespace account {

enum class ProfileDataTypeEnum { Avatar, Name };

// What the player shows to others.
class GameAccountPlayerProfile : public engine::Living {
public:
    static constexpr const char* k_defaultAvatarName = "Hotel";

    GameAccountPlayerProfile(foundation::IBufferedDataProvider& account, const social::PlayerNameProviderService& playerNameProviderService)
        : m_gameAccount(account), m_playerNameProviderService(playerNameProviderService) {}

    engine::Listeners<ProfileDataTypeEnum> ProfileChangedEvent;

    std::string GetAvatarName() const;
    void SetAvatarName(std::string avatarName);

    social::PlayerName GetPlayerName() const;
    // A name is kept as the places of its two words, not as text.
    void SetPlayerName(const social::PlayerName& playerName);
    // The first name of the linked social account if the player wants it and it has one, or else the player name.
    std::string GetDisplayName() const;

    // The next four texts are empty without a linked social account.
    std::string GetSocialFirstName() const;
    void SetSocialFirstName(std::string firstName);
    std::string GetSocialPictureUrl() const;
    void SetSocialPictureUrl(std::string pictureUrl);

    bool HasUseFirstNameBeenSet() const;
    bool ShouldUseFirstName() const;
    void SetUseFirstName(bool useFirstName);

    bool ShouldRetrySocialProfileRequest() const;
    void SetRetrySocialProfileRequest(bool shouldRetry);

    // The player's id at the partner firm; empty without an account there.
    std::string GetZendryID() const;
    void SetZendryId(std::string zendryID);

private:
    foundation::IBufferedDataProvider& m_gameAccount;
    const social::PlayerNameProviderService& m_playerNameProviderService;
};

// The tokens with which players move over the board. Every player has the first three; the others have to be won.
enum class BoardTokenEnum {
    Hat,
    Dog,
    Car,
    Airplane,
    Ship,
    BeachBall,
    Shoe,
    Bowtie,
    Camera,
    Cat,
    CowboyBoot,
    CowboyHat,
    Dinosaur,
    BathToy,
    MascotFace,
    ThumbsUp,
    Fire,
    Fish,
    Gramophone,
    Helicopter,
    MonsterTruck,
    Bird,
    PocketWatch,
    RollerSkate,
    Bucket,
    Television,
    HandCart
};

// The figure with which the player moves over the board, and where it stands.
class GameAccountPlayerToken : public engine::Living {
public:
    static constexpr std::string_view k_tokenNamePrefix = "Token_";

    explicit GameAccountPlayerToken(foundation::IBufferedDataProvider& account) : m_gameAccount(account) {}

    engine::Listeners<> TokenChangedEvent;

    // The token's name; empty until the player has chosen one. In place of a token that only a newer version of the game has, it is the
    // hat.
    std::string GetTokenName() const;
    // The chosen token as a member of the enumeration; none until the player has chosen one.
    std::optional<BoardTokenEnum> TryGetTokenEnum() const;
    void SetTokenName(std::string tokenName);

    // Positions are tile indices; a board that the player has not been on starts at 0.
    void RecordPlayerTokenPosition(const board::IBoardInfo& board, int tileIndex);
    int GetPlayerTokenPosition(const board::IBoardInfo& board) const;

    // Whether the player can use the token. Its name may come with or without its prefix.
    bool HasPlayerToken(std::string_view tokenName) const { return !IsUnlockableToken(tokenName) || HasUnlocked(tokenName); }
    // Whether it is a token that has to be won, and the player has won it.
    bool HasUnlocked(std::string_view tokenName) const;
    static bool IsUnlockableToken(std::string_view tokenName);

private:
    foundation::IBufferedDataProvider& m_gameAccount;
};

}  // namespace account
