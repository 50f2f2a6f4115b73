#include "game/world/tiles/railway_service.h"

#include <cmath>

#include "engine/animation/clip_player.h"
#include "engine/draw/particles/particle_system.h"
#include "engine/scene/scene_object.h"
#include "kit/foundation/log_utils.h"
#include "kit/presentation/audio/audio_triggers.h"
#include "rules/board/runtime/board_service.h"

namespace world {

RailwayService::RailwayService(board::TileInteractionListenerService& tileInteractionListenerService) {
    tileInteractionListenerService.TileInteractionEvent.Add(this, &RailwayService::OnTileInteraction);
}

void RailwayService::Init(RailwaySettings railwaySettings, const board::BoardService& boardService) {
    m_stationQueuedForEffect = nullptr;
    m_railwaySettings = std::move(railwaySettings);
    m_boardService = boardService;
}

void RailwayService::OnTileInteraction(const board::ITileInfo& tile, const std::string& behaviourType) {
    if (behaviourType != board::Behaviours::Stopped || tile.Type() != board::TileTypeEnum::Railway) return;
    if (!TryRequestTrainStationCeremony(board::BoardUtils::GetStationIndexFromTileIndex(tile.IndexOnBoard()))) {
        foundation::LogUtils::WarningLog("Couldn't play ceremony at railway station");
    }
}

engine::Maybe<const RailwayStation> RailwayService::TryGetRailwayStation(int stationIndex) const {
    const auto& stations = m_railwaySettings.RailwayStations;
    return stationIndex >= 0 && stationIndex < stations.Count() ? &stations[stationIndex] : nullptr;
}

bool RailwayService::TryRequestTrainStationCeremony(int stationIndex) {
    const auto station = TryGetRailwayStation(stationIndex);
    if (station) m_stationQueuedForEffect = station;
    return static_cast<bool>(station);
}

void RailwayService::StartTrain(float time) {
    m_railwaySettings.Animator->Play(k_trainAnimationName);
    m_railwaySettings.Animator->Playback(k_trainAnimationName)->time = time;
}

void RailwayService::SendTrainTo(const RailwayStation& station) {
    constexpr float k_secondsInSight = 8.5f;  // the train comes in, stands and leaves
    const auto ride = m_railwaySettings.Animator->Playback(k_trainAnimationName);
    const float round = ride ? ride->GetClip().Length() : 0;
    if (ride && std::fmod(ride->time - station.AnimationStart + round, round) < k_secondsInSight) return;
    StartTrain(station.AnimationStart);
}

void RailwayService::Update() {
    if (!m_boardService || !m_stationQueuedForEffect || m_boardService->IsBlockingTileActions()) return;
    const RailwayStation& station = *std::exchange(m_stationQueuedForEffect, nullptr);
    const engine::SceneObject& node = *station.ParticleEffectAttachmentNode;

    engine::ParticleSystem& particles = *m_railwaySettings.RailwayStationParticleSystem;
    glm::vec3 angles = particles.Object().LocalEuler();
    angles.y = node.LocalEuler().y;
    particles.Object().SetPosition(node.Position());
    particles.Object().SetLocalEuler(angles);
    particles.Play();
    if (m_railwaySettings.RailwayStationAudioTrigger) m_railwaySettings.RailwayStationAudioTrigger->PlaySfx();
    SendTrainTo(station);
}

}  // namespace world
