#pragma once

#include <string>
#include <vector>

#include "match3/core/basics/base.h"
#include "match3/core/grid/grid_coordinates.h"

namespace match3 {

class GeneratorBehaviorExtraProxySO;
class IEntity;
class IGrid;
struct EVDAnimationSpecification;

// What a generator makes: it flies each token to its cell, where it takes the place of what is there.
class GeneratorTokens : public engine::Living {
public:
    GeneratorTokens(IEntity& generator, const GeneratorBehaviorExtraProxySO& settings) : m_generator(generator), m_settings(settings) {}

    // The context of the objective that the tokens count for; empty when they count for none.
    std::string Context() const;
    int Remaining() const;  // how many the player still has to collect
    int Generated() const;  // how many are on the board or on their way to the counter

    // Where the first, the second, … token of a generation sets off, and in what order it is drawn.
    NumberVector2 SpawnPosition(int index) const;
    int AdditionalOrder(int index) const;
    struct Token {
        NumberVector2 start;
        GridCoordinates destination;
        NumberVector2 startOffset;
        int additionalOrder = 0;
        bool travels = true;
    };
    Maybe<IEntity> Create(const Token& token);

private:
    IGrid& Board() const;
    const EVDAnimationSpecification& ChooseTravelAnimation() const;
    void StartTravel(IEntity& entity, const Token& token);
    void StartCurvedTravel(IEntity& entity, const Token& token);
    void StartStraightTravel(IEntity& entity, const Token& token);
    void OnTravelCompleted(IEntity& entity);
    // Takes away what lies in the token's cell. True when an ordinary piece was among it.
    bool ReplacePieces(IEntity& token, Number duration);
    void CountForObjective(IEntity& entity);

    IEntity& m_generator;
    const GeneratorBehaviorExtraProxySO& m_settings;
    std::vector<const IEntity*> m_objectiveContributingEntities;  // tokens that count for their objective already
};

}  // namespace match3
