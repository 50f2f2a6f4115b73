#include "services/backend/debug/endpoint_exercises.h"

#include <fmt/core.h>

#include "engine/base/enum_names.h"
#include "services/backend/game_manager_service.h"
#include "services/backend/transport/secret_mask.h"
#include "services/clans/gm_moderation_service.h"

namespace backend {

namespace {

GameManagerService& Client() { return *foundation::ServiceManager::Get<GameManagerService>(); }

// Logs in as a new player each time. The device forgets the player that it had.
class ExerciseLogin : public IExercise {
public:
    explicit ExerciseLogin(engine::TaskLock turn) : m_turn(std::move(turn)) {}

    const char* GUIName() const override { return "Login"; }
    engine::Task<> Start() override {
        const auto held = co_await m_turn.Take();
        Client().Reset();
        const ResponseType result = co_await Client().Connect();
        if (result != ResponseType::Success) throw engine::Error("The login ended with " + engine::EnumName(result));
    }

private:
    engine::TaskLock m_turn;
};

class ExerciseBWF : public IExercise {
public:
    const char* GUIName() const override { return "BWF Get"; }
    engine::Task<> Start() override {
        const clans::BannedWordsResponse answer = co_await Client().ModerationService().GetBannedWordsAsync();
        if (answer.WasError) throw engine::Error(fmt::format("Status {}: {}", answer.StatusCode, MaskSecrets(answer.ErrorMessage)));
    }
};

}  // namespace

std::unique_ptr<IExercise> ExerciseFactory::GetExercise(EndPointToExercise exercise) const {
    switch (exercise) {
        case EndPointToExercise::FirstLogin: return std::make_unique<ExerciseLogin>(m_loginTurn);
        case EndPointToExercise::BwfGet: return std::make_unique<ExerciseBWF>();
    }
    throw engine::Error("There is no such exercise");
}

engine::List<std::string> ExerciseFactory::GUINames() const {
    engine::List<std::string> names;
    for (const EndPointToExercise exercise : engine::EnumValues<EndPointToExercise>()) names.Add(GetExercise(exercise)->GUIName());
    return names;
}

}  // namespace backend
