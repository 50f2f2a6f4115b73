#pragma once

#include <memory>
#include <string>

#include "engine/base/list.h"

namespace engine {
class Sprite;
}

namespace social {

// The other side of something that the player does to somebody, or they to the player.
class ISocialFeatureParticipant {
public:
    virtual ~ISocialFeatureParticipant() = default;

    virtual std::string GUID() const = 0;
    virtual std::string Name() const = 0;
    virtual std::string ShortName() const = 0;
    // The participant's face; there may be none.
    virtual std::shared_ptr<engine::Sprite> AvatarImage() const = 0;
};

using ParticipantPtr = std::shared_ptr<ISocialFeatureParticipant>;
using Participants = engine::List<ParticipantPtr>;

// Where a feature gets its participants.
class IParticipantProvider {
public:
    virtual ~IParticipantProvider() = default;

    // Everybody who can take part, in another order each time.
    virtual Participants GetPossibleParticipants() const = 0;
    virtual ParticipantPtr TryFindParticipant(const std::string& guid) const = 0;
    // Picks a participant by chance, from those who aren't cooling down.
    virtual ParticipantPtr TrySelectRandomParticipant(const Participants& possibleParticipants) const = 0;
    // Makes up a bot for one occasion. Nobody finds it again.
    virtual ParticipantPtr CreateOneTimeBotParticipant() const = 0;
};

}  // namespace social
