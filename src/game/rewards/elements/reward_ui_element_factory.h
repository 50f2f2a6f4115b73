#pragma once

#include <vector>

#include "game/rewards/elements/reward_ui_element_view.h"
#include "kit/framework/services/service.h"

namespace rewards {

// Makes a feature's own icons for its own rewards; none for all others.
class IRewardUIElementFactoryStrategy {
public:
    virtual ~IRewardUIElementFactoryStrategy() = default;
    virtual std::unique_ptr<RewardUIElementView> TryCreateRewardUIElementView(
        std::shared_ptr<const inventory::ItemBase> reward, RewardUIElementMono& mono, std::shared_ptr<engine::Sprite> sprite,
        presentation::GameLocalisationService::GameTimeFormatType timeFormat, const RewardQuantityFormatter& formatter) = 0;
};

// Fills the icon of any reward. The app has one; its features' strategies are asked first.
class RewardUIElementFactory : public framework::IService {
public:
    using GameTimeFormatType = presentation::GameLocalisationService::GameTimeFormatType;

    explicit RewardUIElementFactory(std::vector<std::shared_ptr<IRewardUIElementFactoryStrategy>> strategies)
        : m_strategies(std::move(strategies)) {}

    // Has the app's factory fill an icon.
    static std::unique_ptr<RewardUIElementView> CreateView(std::shared_ptr<const inventory::ItemBase> reward,
                                                           engine::Maybe<RewardUIElementMono> mono, std::shared_ptr<engine::Sprite> sprite,
                                                           GameTimeFormatType timeFormat = GameTimeFormatType::Default);

    // Fills an icon; none, with a warning, without a reward or an icon.
    std::unique_ptr<RewardUIElementView> Create(std::shared_ptr<const inventory::ItemBase> reward, engine::Maybe<RewardUIElementMono> mono,
                                                std::shared_ptr<engine::Sprite> sprite,
                                                GameTimeFormatType timeFormat = GameTimeFormatType::Default,
                                                const RewardQuantityFormatter& formatter = {}) const;

private:
    const std::vector<std::shared_ptr<IRewardUIElementFactoryStrategy>> m_strategies;
};

class ItemDurationRewardUIElementStrategy : public IRewardUIElementFactoryStrategy {
public:
    explicit ItemDurationRewardUIElementStrategy(const presentation::GameLocalisationService& localisationService)
        : m_gameLocalisationService(localisationService) {}

    std::unique_ptr<RewardUIElementView> TryCreateRewardUIElementView(std::shared_ptr<const inventory::ItemBase> reward,
                                                                      RewardUIElementMono& mono, std::shared_ptr<engine::Sprite> sprite,
                                                                      presentation::GameLocalisationService::GameTimeFormatType timeFormat,
                                                                      const RewardQuantityFormatter& formatter) override;

private:
    const presentation::GameLocalisationService& m_gameLocalisationService;
};

}  // namespace rewards
