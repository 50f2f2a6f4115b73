#pragma once

namespace match3 {

class EntityBehaviourRegistry;
class MatchLife;

// Makes known all behaviours that entity types may name, each under the name of its class.
void RegisterEntityBehaviours(MatchLife& match, EntityBehaviourRegistry& registry);

}  // namespace match3
