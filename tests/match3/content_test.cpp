// The authored types of entities: what is missing in them mostly fails in play without a message.
#include <gmock/gmock.h>

#include "engine/data/members.h"
#include "match_game.h"

namespace match3 {
namespace {

// Animations that would never end: whoever waits for them waits forever.
void FindEndlessAnimations(const engine::Value& value, const std::string& place, std::vector<std::string>& problems) {
    if (value.IsArray()) {
        for (const engine::Value& item : value.AsArray()) FindEndlessAnimations(item, place, problems);
    }
    if (!value.IsObject()) return;
    for (const auto& [name, duration] : {std::pair("AnimationName", "AnimationDuration"), std::pair("Name", "Duration")}) {
        const engine::Value* const animation = value.Find(name);
        const engine::Value* const seconds = value.Find(duration);
        if (animation && seconds && !animation->AsText().empty() && seconds->AsNumber() <= 0) problems.push_back(place + " takes no time");
    }
    for (const engine::Value::Member& member : value.AsObject()) FindEndlessAnimations(member.value, place + "." + member.name, problems);
}

class ContentTest : public testing::Test {
protected:
    void ExpectReceivers(const EntitySpecification& type, const std::vector<std::string>& keys) {
        for (const std::string& key : keys) {
            const bool isReceived = type.modifier && std::count(type.modifier->receivers.begin(), type.modifier->receivers.end(), key) > 0;
            EXPECT_TRUE(isReceived) << type.entityType << " does not receive the modifier " << key;
        }
    }
    void ExpectType(const EntitySpecification& type, const std::string& other) {
        EXPECT_TRUE(other.empty() || Library().TryGetSpecification(other)) << type.entityType << " needs the type " << other;
    }
    const EntityLibrary& Library() { return (*m_content).EntityLibrary(); }

private:
    test::GameContent m_content;
};

TEST_F(ContentTest, TypesOfEntitiesHaveWhatTheyNeed) {
    for (const EntitySpecification* type : Library().GetSpecifications({})) {
        std::vector<std::string> problems;
        FindEndlessAnimations(engine::WriteMembers(*type), type->entityType, problems);
        EXPECT_THAT(problems, testing::IsEmpty());

        if (type->shuffling) ExpectReceivers(*type, type->shuffling->inhibitingModifiers);
        if (type->swappable) ExpectReceivers(*type, type->swappable->inhibitingModifiers);
        if (type->matching) ExpectReceivers(*type, type->matching->color.inhibitingModifiers);
        if (type->damage) ExpectReceivers(*type, type->damage->inhibitingModifiers);
        if (type->target) ExpectReceivers(*type, type->target->inhibitingModifiers);
        for (const char* rule : {"Pressable", "Activatable"}) {
            if (type->entityRules && type->entityRules->HasRule(rule)) ExpectReceivers(*type, {rule});
        }
        if (type->spawner) ExpectType(*type, type->spawner->predictionPrototype);
        for (const EntityChildSpecification& child : type->children ? type->children->children : std::vector<EntityChildSpecification>()) {
            ExpectType(*type, child.entityType);
        }
        // A matched piece leaves its group when its animation has been shown.
        EXPECT_TRUE(!type->matching || type->matching->color.matchAnimationViewDriver.active) << type->entityType;
    }
}

}  // namespace
}  // namespace match3
