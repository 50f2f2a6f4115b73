#pragma once

#include <memory>

#include "engine/base/list.h"
#include "engine/base/waits.h"

namespace backend {

enum class EndPointToExercise { FirstLogin, BwfGet };

// One call of the backend, to be made again and again.
class IExercise : public engine::Living {
public:
    // Makes the call; it ends with an error when the backend refuses or can't be reached.
    virtual engine::Task<> Start() = 0;
    virtual const char* GUIName() const = 0;
};

class ExerciseFactory {
public:
    std::unique_ptr<IExercise> GetExercise(EndPointToExercise exercise) const;
    // The names that testers choose from, by the exercise's number.
    engine::List<std::string> GUINames() const;

private:
    engine::TaskLock m_loginTurn;  // logins take turns, as the device can be only one player at a time
};

}  // namespace backend
