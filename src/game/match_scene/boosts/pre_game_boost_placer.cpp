#include "game/match_scene/boosts/pre_game_boost_placer.h"

#include "kit/foundation/log_utils.h"
#include "match3/core/entities/entity_factory.h"
#include "match3/core/entities/entity_position.h"
#include "match3/core/grid/grid.h"
#include "match3/core/levels/level_data.h"
#include "match3/core/objectives/target.h"
#include "match3/core/session/session.h"
#include "match3/dynamics/lifecycle/lifecycle.h"
#include "match3/dynamics/matching/matching.h"
#include "match3/specials/pieces/entity_special_module.h"
#include "match3/views/bridge/entity_view.h"

namespace match_scene {

using account::PreGameBoostType;
using match3::IEntity;
using enum PreGameBoostEntityPlacerTypeEnum;

std::string PreGameBoostEntityPlacer::GetEntityTypeForPreGameBoost(PreGameBoostType type) const {
    switch (type) {
        case PreGameBoostType::PreGameBoostLineBomb: {
            const bool isHorizontal = m_matchGameSession.Grid().Match().Random().Int(2) == 1;
            return isHorizontal ? "EntitySpecialLineBombH" : "EntitySpecialLineBombV";
        }
        case PreGameBoostType::PreGameBoostAreaBomb: return "EntitySpecialAreaBomb";
        case PreGameBoostType::PreGameBoostColourBomb: return "EntitySpecialColorBomb";
        case PreGameBoostType::PreGameBoostTargetBomb: return "EntitySpecialTargetBomb";
    }
    foundation::LogUtils::ErrorLog("This preGameBoostType was not a handled pregame boost!", true);
    return {};
}

engine::Maybe<IEntity> PreGameBoostEntityPlacer::TryTransformEntityIntoPreGameBoost(IEntity& entity, PreGameBoostType type) {
    using enum GameEntityFlags;
    match3::IGrid& grid = m_matchGameSession.Grid();
    const std::string boostType = GetEntityTypeForPreGameBoost(type);
    const GameEntityFlags flags = m_preGameBoostEntityPlacerType == PreGameBoost     ? CreatedAsPreGameBoost
                                  : m_preGameBoostEntityPlacerType == WinStreakBoost ? CreatedAsWinStreakBoost
                                                                                     : None;
    const match3::EntityData data(boostType, {}, {}, static_cast<int>(flags));
    const auto boost = grid.EntityFactory().TryCreateEntity(boostType, &data, {}, {});
    if (!boost) return {};

    const match3::GridCoordinates coordinates = entity.Position().Coordinates();
    if (const auto lifecycle = entity.Lifecycle()) {
        lifecycle->SetCausesDamageOnRemoval(false);
        lifecycle->TryEndLifecycle();
    }
    boost->TryAssociateToGrid(grid);
    boost->Position().TrySetUnattachedCoordinates(coordinates);
    if (auto* const special = dynamic_cast<match3::EntitySpecialModule*>(boost->Special().Get())) {
        special->FSM().isPreGameBoost = m_preGameBoostEntityPlacerType == PreGameBoost;
        special->FSM().isWinStreakBoost = m_preGameBoostEntityPlacerType == WinStreakBoost;
    }
    if (boost->View()) boost->View()->Update();
    // Keeps the board from being shuffled while the boost arrives.
    boost->ReportActivity(match3::GridActivityLevelEnum::Positive, match3::GridActivityFlags::None);
    return boost->TryAttachToGrid(match3::EntityAttachmentModeEnum::DontCheckCollision) ? boost : nullptr;
}

bool PreGameBoostEntityPlacer::TryPlace(const engine::List<PreGameBoostType>& preGameBoosts) {
    const auto entities = PreGameBoostEntitySelector(m_matchGameSession.Grid()).TrySelectEntities(preGameBoosts.size());
    if (!entities) return false;
    bool arePlaced = true;
    for (std::size_t i = 0; i < preGameBoosts.size(); ++i) {
        arePlaced &= static_cast<bool>(TryTransformEntityIntoPreGameBoost(*(*entities)[i], preGameBoosts[i]));
    }
    return arePlaced;
}

engine::List<IEntity*> PreGameBoostEntitySelector::SelectEntities(std::size_t count) const {
    engine::List<IEntity*> candidates;
    for (IEntity* const entity : m_grid.AttachedEntities()) {
        const bool canBeTarget = entity->Target() && entity->Target()->CanTargetEntity();
        if (canBeTarget && entity->Matching() && entity->Matching()->Color()) candidates.Add(entity);
    }
    engine::List<IEntity*> selected;
    while (selected.size() < count && !candidates.empty()) selected.Add(m_grid.Match().Random().Take(candidates));
    return selected;
}

std::optional<engine::List<IEntity*>> PreGameBoostEntitySelector::TrySelectEntities(std::size_t count) const {
    auto selected = SelectEntities(count);
    if (selected.size() < count) return std::nullopt;
    return selected;
}

}  // namespace match_scene
