#pragma once

#include <memory>

#include "kit/framework/services/service.h"

namespace match3 {
class ObjectiveTypeRegister;
}

namespace framework {

// Holds, for one scene, the game's classification of what levels count.
class ObjectiveTypeRegisterProviderService : public IService {
public:
    explicit ObjectiveTypeRegisterProviderService(std::shared_ptr<const match3::ObjectiveTypeRegister> objectiveTypeRegister)
        : m_objectiveTypeRegister(std::move(objectiveTypeRegister)) {}

    const match3::ObjectiveTypeRegister& Provide() const { return *m_objectiveTypeRegister; }

private:
    const std::shared_ptr<const match3::ObjectiveTypeRegister> m_objectiveTypeRegister;
};

}  // namespace framework
