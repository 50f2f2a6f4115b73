#pragma once

#include <string>

#include "game/world/city/railway_settings.h"
#include "kit/framework/services/service.h"

namespace board {
class BoardService;
class ITileInfo;
class TileInteractionListenerService;
}  // namespace board

namespace world {

// The city's railway greets a token that stops at one of its stations.
class RailwayService : public engine::Living, public framework::IService, public framework::IUpdateSubscriber {
public:
    static constexpr const char* k_trainAnimationName = "Train_Front";

    explicit RailwayService(board::TileInteractionListenerService& tileInteractionListenerService);

    // Call it when the city stands.
    void Init(RailwaySettings railwaySettings, const board::BoardService& boardService);

    engine::Maybe<const RailwayStation> TryGetRailwayStation(int stationIndex) const;
    // Asks for the ceremony of a station. It plays as soon as nothing holds the tiles up, in place of one that still waits. False when
    // there is no such station.
    bool TryRequestTrainStationCeremony(int stationIndex);
    // Starts the train so many seconds into its round.
    void StartTrain(float time);

    void Update() override;

private:
    // Lets the train come into the station, unless it is in sight there already.
    void SendTrainTo(const RailwayStation& station);
    void OnTileInteraction(const board::ITileInfo& tile, const std::string& behaviourType);

    RailwaySettings m_railwaySettings;
    engine::Maybe<const board::BoardService> m_boardService;
    engine::Maybe<const RailwayStation> m_stationQueuedForEffect;
};

}  // namespace world
