/*
 * Takes a course from its activation through its blocks to the end, and saves the place in the
 * account as it goes. The constructor resumes from the saved block name; after that, met
 * conditions and the end of a block drive the course. IncrementBlockIndex moves on and saves, then
 * StartBlock loads and runs the block at the new index. Since a block may end at once, these calls
 * can nest through several blocks. A postponed course keeps its block, which runs on, and catches
 * up with it on the retry.
 */
#include "game/tutorial/courses/game_ftue_course_progress.h"

#include "engine/data/fields.h"
#include "kit/content/tree/content_abstraction_system.h"
#include "kit/foundation/json.h"
#include "kit/foundation/log_utils.h"
#include "rules/account/game_account_service.h"

namespace tutorial {

using foundation::LogUtils;

// A course named "Main" saves under "FTUE_Main_Block" and "FTUE_Main_GlobalStep", so a changed
// name would lose the saved place.
GameFTUECourseProgress::GameFTUECourseProgress(std::string courseKey, FTUECourseInfo info, const GameFTUEServices& services)
    : FTUEMachine(services),
      m_courseKey(std::move(courseKey)),
      m_info(std::move(info)),
      m_blockAccountKey("FTUE_" + m_info.Name + "_Block"),
      m_globalStepAccountKey("FTUE_" + m_info.Name + "_GlobalStep") {
    // When a step throws, the course stays loaded all the same, so that the step's augmentations can still be removed.
    engine::Guarded("Starting a course of the tutorial", [this] { Initialize(); });
}

void GameFTUECourseProgress::Initialize() {
    const std::string saved = m_services.GameAccountService.Account().Strings().GetValueOrDefault(m_blockAccountKey);
    if (saved == GameFTUEUtils::k_courseEndBlockKey) {
        m_blockIndex = m_info.Blocks.Count();
        // Set directly, so no event is raised, and no conditions are followed.
        State = FTUECourseStateEnum::Complete;
        return;
    }
    if (const auto index = m_info.TryGetBlockIndexFromName(saved)) {
        m_blockIndex = *index;
        // A saved block means that the course was activated before, so Activation and Expiry
        // aren't asked again.
        return EnterActiveState();
    }
    // An unknown name starts the course over: the index stays -1 until activation.
    if (!saved.empty()) LogUtils::WarningLog("Couldn't resolve index for block " + saved + " in course info.");
    Build({Activation, Expiry});
    SetState(FTUECourseStateEnum::AwaitingActivation);
    Poll();
}

void GameFTUECourseProgress::OnMet(FTUEListKind kind) {
    if (State == FTUECourseStateEnum::AwaitingActivation) {
        if (kind == Expiry) End(FTUECourseStateEnum::Expired);
        if (kind != Activation) return;
        // Goes from -1 to 0, and saves the first block's name before that block starts.
        IncrementBlockIndex();
        EnterActiveState();
    } else if (State == FTUECourseStateEnum::Active) {
        if (kind == Postponement) EnterPostponedState();
        if (kind == Abandonment) End(FTUECourseStateEnum::Abandoned);
    } else if (State == FTUECourseStateEnum::Postponed && kind == Retry) {
        EnterActiveState();
    }
}

void GameFTUECourseProgress::OnBlockStateChanged(GameFTUEBlockInstance&, FTUEBlockStateEnum state) {
    using enum FTUEBlockStateEnum;
    // Expired and abandoned blocks lead on to the next one just as completed ones do; a postponed
    // block stays the current one.
    if (State != FTUECourseStateEnum::Active || (state != Complete && state != Expired && state != Abandoned)) return;
    IncrementBlockIndex();
    StartBlock();
}

void GameFTUECourseProgress::EnterActiveState() {
    Drop({Activation, Expiry, Retry});
    Build({Postponement, Abandonment});
    SetState(FTUECourseStateEnum::Active);
    if (m_blockInstance) {
        OnBlockStateChanged(*m_blockInstance, m_blockInstance->State());  // the block has run on while the course was postponed
    } else {
        // Also reached after a postponement when the block couldn't be loaded before; loading is
        // then tried again.
        StartBlock();
    }
    Poll();
}

void GameFTUECourseProgress::EnterPostponedState() {
    Drop({Postponement, Abandonment});
    Build({Retry});
    SetState(FTUECourseStateEnum::Postponed);
    Poll();
}

void GameFTUECourseProgress::TryComplete() {
    if (State == FTUECourseStateEnum::Complete) return;
    CheckEntry("Completed", State, {FTUECourseStateEnum::Active});
    End(FTUECourseStateEnum::Complete);
}

void GameFTUECourseProgress::End(FTUECourseStateEnum state) {
    DestroyPrerequisites();
    SetState(state);
}

void GameFTUECourseProgress::SetState(FTUECourseStateEnum state) {
    State = state;
    OnStateChangedEvent(*this, state);
}

void GameFTUECourseProgress::IncrementBlockIndex() {
    account::GameAccount& account = m_services.GameAccountService.Account();
    const auto left = std::exchange(m_blockInstance, nullptr);
    // Counts all steps of the block left behind, even if it expired or was abandoned: base 4 and 3
    // steps give 7.
    account.Ints().Set(m_globalStepAccountKey, left ? left->GlobalStepBaseIndex() + left->Info().Steps.Count() : 0);
    const bool isOver = ++m_blockIndex >= m_info.Blocks.Count();
    account.Strings().Set(m_blockAccountKey,
                          isOver ? GameFTUEUtils::k_courseEndBlockKey : m_info.Blocks[static_cast<std::size_t>(m_blockIndex)]);
}

void GameFTUECourseProgress::StartBlock() {
    if (m_blockIndex >= m_info.Blocks.Count()) return End(FTUECourseStateEnum::Complete);
    auto info = TryLoadBlock(m_info.Blocks[static_cast<std::size_t>(m_blockIndex)]);
    // The course stays Active without a block, and the saved name still points to the one that
    // failed.
    if (!info) return;
    const int stepsBefore = m_services.GameAccountService.Account().Ints().GetValueOrDefault(m_globalStepAccountKey);
    m_blockInstance = std::make_shared<GameFTUEBlockInstance>(std::move(*info), *this, m_blockIndex, m_services, stepsBefore);
    // Listens before the block starts, since it may already end within the next call.
    m_blockInstance->OnStateChangedEvent.Add(this, &GameFTUECourseProgress::OnBlockStateChanged);
    m_blockInstance->EnterAwaitingActivationState();
}

std::optional<FTUEFullBlockInfo> GameFTUECourseProgress::TryLoadBlock(const std::string& name) const {
    std::optional<FTUEFullBlockInfo> block;
    const auto read = [&](const std::string& text) {
        if (text.empty()) return;
        auto info = foundation::Json::Deserialize<FTUEFullBlockInfo>(text);
        info.CreateAugmentations(m_services.AugmentationFactory);
        // Assigned last, so a block whose augmentations fail isn't returned half made.
        block = std::move(info);
    };
    try {
        m_services.CAS.ReadText(GameFTUEUtils::GetVirtualPathForCourseBlockInfo(m_courseKey, name), read);
        if (!block) LogUtils::ErrorLog("Failed to load block " + name + " of course " + m_courseKey, /*withoutException*/ true);
    } catch (const std::exception& error) {
        LogUtils::ErrorLog(fmt::format("Failed to deserialize block {} of course {}: {}", name, m_courseKey, error.what()), true);
    }
    return block;
}

void GameFTUECourseProgress::Destroy() {
    // Neither the state nor the account changes, so a new instance can go on from the saved block.
    DestroyPrerequisites();
    if (const auto block = std::exchange(m_blockInstance, nullptr)) block->Destroy();
}

std::string GameFTUECourseProgress::GetDebugString() const {
    return fmt::format("{}  State: {}  Block: {}", m_info.Name, engine::EnumName(State),
                       m_blockInstance ? m_blockInstance->GetDebugString() : "null");
}

}  // namespace tutorial
