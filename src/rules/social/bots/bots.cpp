#include "rules/social/bots/bots.h"

#include "engine/data/fields.h"
#include "engine/data/type_registry.h"
#include "engine/draw/pictures/sprite.h"
#include "kit/foundation/codecs/guid.h"

namespace social {

static const engine::Registered<MischiefSocialFeatureBotModule> s_mischiefBotModule;
static const engine::Registered<SocialFeatureBotModule> s_socialFeatureBotModule;
static const engine::Registered<BotPlayerSettingsSO> s_botPlayerSettings;
static const engine::Registered<BotServiceSettings> s_botServiceSettings;

std::string IBotModule::GUID() const { return m_botPlayerSettings->GUID; }

std::string IBotModule::Name() const { return m_botPlayerSettings->Name; }

std::string IBotModule::ShortName() const { return m_botPlayerSettings->ShortName; }

std::shared_ptr<engine::Sprite> IBotModule::AvatarImage() const { return m_botPlayerSettings->AvatarImage; }

int SocialFeatureBotModule::Target(engine::Random& random) const {
    const auto drawn = m_possibleTargetTiles.TryGetRandomItem(random);
    return drawn ? drawn->Item() : k_noTarget;
}

bool SocialFeatureBotModule::Success(engine::Random& random) const {
    if (ActionType != PosOrNegSocialFeatureActions::Negative) return true;
    const auto drawn = m_negativeResults.TryGetRandomItem(random);
    return drawn && drawn->Item();
}

void SocialFeatureBotModule::Describe(engine::Fields& f) {
    f("ActionType", ActionType)("PossibleTargetTiles", m_possibleTargetTiles)("NegativeResults", m_negativeResults);
}

BotPlayerSettings::BotPlayerSettings(std::string name, std::shared_ptr<engine::Sprite> avatarImage, Modules modules)
    : Name(std::move(name)), GUID(foundation::NewGuid()), AvatarImage(std::move(avatarImage)), m_botModules(std::move(modules)) {
    InitModules();
}

void BotPlayerSettings::InitModules() const {
    for (IBotModule* module : TryGetModulesOfType<IBotModule>()) module->Init(*this);
}

void BotPlayerSettingsSO::Describe(engine::Fields& f) {
    f("Name", BotPlayerSettings::Name)("GUID", GUID)("AvatarImage", AvatarImage)("BotModules", m_botModules);
}

void BotPlayerSettingsSO::OnLoaded() {
    ShortName = BotPlayerSettings::Name.substr(0, BotPlayerSettings::Name.find(' '));
    InitModules();
}

void BotServiceSettings::Describe(engine::Fields& f) { f("Bots", Bots); }

}  // namespace social
