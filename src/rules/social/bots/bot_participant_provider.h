#pragma once

#include "kit/foundation/utils/list_utils.h"
#include "rules/account/progress/cooldown_service.h"
#include "rules/social/bots/bot_service.h"

namespace social {

// The bots that have a module of one kind, each as the first module of that kind.
template <class Module>
class BotParticipantProvider : public IParticipantProvider {
public:
    BotParticipantProvider(const BotProvider& botProvider, account::CooldownService& cooldownProvider, engine::Random& random)
        : m_botProvider(botProvider), m_cooldownProvider(cooldownProvider), m_random(random) {}

    // All fitting bots, in the order of their settings.
    Participants FindAllBots(const std::function<bool(const BotPlayerSettings&)>& predicate) const {
        Participants found;
        for (const BotPtr& bot : m_botProvider.FindAllBots(predicate)) {
            if (ParticipantPtr participant = AsParticipant(bot)) found.Add(std::move(participant));
        }
        return found;
    }

    Participants GetPossibleParticipants() const override {
        Participants all = FindAllBots([](const BotPlayerSettings&) { return true; });
        foundation::ListUtils::Shuffle(all, m_random);
        return all;
    }

    ParticipantPtr TryFindParticipant(const std::string& guid) const override { return AsParticipant(m_botProvider.TryFindBot(guid)); }

    ParticipantPtr TrySelectRandomParticipant(const Participants& possibleParticipants) const override {
        const auto isReady = [this](const ParticipantPtr& one) { return !m_cooldownProvider.IsCoolingDown(one->GUID()); };
        const auto selected = foundation::ListUtils::PickRandomWithPredicate(possibleParticipants, isReady, m_random);
        return selected ? *selected : nullptr;
    }

    ParticipantPtr CreateOneTimeBotParticipant() const override {
        return AsParticipant(m_botProvider.BotCreator().CreateNewBot({std::make_shared<Module>()}));
    }

private:
    // A bot's module as a participant. Whoever holds it holds the whole bot.
    static ParticipantPtr AsParticipant(const BotPtr& bot) {
        return bot && bot->HasModuleOfType<Module>() ? ParticipantPtr(bot, bot->TryGetModulesOfType<Module>().front()) : nullptr;
    }

    const BotProvider& m_botProvider;
    account::CooldownService& m_cooldownProvider;
    engine::Random& m_random;
};

using MischiefParticipantProvider = BotParticipantProvider<MischiefSocialFeatureBotModule>;
// Provides the bots that rob and boost tiles.
using ParticipantProvider = BotParticipantProvider<SocialFeatureBotModule>;

}  // namespace social
