#include "rules/board/runtime/property_estate_agent.h"

#include "engine/base/random.h"
#include "rules/account/game_account.h"
#include "rules/config/board_settings.h"

namespace board {

int PropertyEstateAgent::DuplicatesRequiredForDeed() const {
    return m_boardSettingsProviderService.GetSettings().DuplicatesRequiredForDeed;
}

bool PropertyEstateAgent::Collect(Deed wanted, const IPropertyGroupInfo& group, Properties& properties, const Filter& filter) const {
    const account::GameAccountPropertyPortfolio& portfolio = m_gameAccountService.Account().PropertyPortfolio();
    const int before = properties.Count();
    for (const IPropertyInfo* property : group.Properties()) {
        const Deed deed = portfolio.HasPropertyAtCurrentLevel(*property) ? Deed::Owned : Deed::Locked;
        if (deed == wanted && !(filter && filter(*property))) properties.Add(property);
    }
    return properties.Count() > before;
}

engine::Maybe<const IPropertyInfo> PropertyEstateAgent::Pick(const Properties& properties) const {
    return properties.empty() ? nullptr : m_random.Choose(properties);
}

bool PropertyEstateAgent::TryGetOwnedProperties(const IPropertyGroupInfo& group, Properties& properties, const Filter& filter) const {
    return Collect(Deed::Owned, group, properties, filter);
}

bool PropertyEstateAgent::TryGetLockedProperties(const IPropertyGroupInfo& group, Properties& properties, const Filter& filter) const {
    return Collect(Deed::Locked, group, properties, filter);
}

engine::Maybe<const IPropertyInfo> PropertyEstateAgent::TryGetRandomOwnedProperty(const IPropertyGroupInfo& group,
                                                                                  const Filter& filter) const {
    Properties owned;
    TryGetOwnedProperties(group, owned, filter);
    return Pick(owned);
}

engine::Maybe<const IPropertyInfo> PropertyEstateAgent::TryGetRandomLockedProperty(const IPropertyGroupInfo& group,
                                                                                   const Filter& filter) const {
    Properties locked;
    TryGetLockedProperties(group, locked, filter);
    return Pick(locked);
}

engine::Maybe<const IPropertyInfo> PropertyEstateAgent::TryGetRandomLockedProperty(const Filter& filter) const {
    Properties locked;
    for (const IPropertyGroupInfo* group : m_boardInfo.PropertyGroups()) TryGetLockedProperties(*group, locked, filter);
    return Pick(locked);
}

}  // namespace board
