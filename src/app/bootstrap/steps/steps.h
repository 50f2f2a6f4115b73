#pragma once

namespace engine {
class SceneObject;
}

// The chapters of the composition root, in their order. Each stands in a file of its own.
namespace bootstrap {

class Composition;

// Signals, plug-ins, files, and the keypad for testers' codes.
void CreateFoundations(Composition& c);
// All that faces the backend and the partner: the services of the static registry.
void CreateBrisaServices(Composition& c);
// A part of the Brisa services: the libraries of analytics, crash reports and achievements.
void CreateAnalyticsPlatforms(Composition& c);
// What the game knows of the device and its place.
void CreateDeviceServices(Composition& c);
// Configuration, content, downloads and the providers of settings.
void CreateContentAndSettings(Composition& c);
// What any scene needs, whoever plays: texts, changes of scene, clocks, measurements, signing in.
void CreateRunningServices(Composition& c);
// The account and what depends on it: live events, conditions, experiments, the profile.
void CreateAccountServices(Composition& c);
// Input, the levels and what comes of playing them.
void CreateMatchGameServices(Composition& c);
// Opponents, the kinds of live event, and the registry of features.
void CreateFeatureServices(Composition& c);
// A part of the feature services.
void CreateMischiefServices(Composition& c);
// The tutorial and what it needs: highlights, callbacks for the player's steps, the unlocking of boosts, the levels before the
// first board.
void CreateTutorialServices(Composition& c);
void CreateAudioService(Composition& c, engine::SceneObject& audioSourceParent);
// The end of content, for players who have won all levels; and the board.
void CreateBoardServices(Composition& c);
// Notifications, lives, and all that grants and shows rewards.
void CreateRewardServices(Composition& c);
// A part of the business services: the partner's client and the sweepstakes, which the shop sells for.
void CreatePromotionalPlayService(Composition& c);
// A part of the reward services.
void CreateTradeServices(Composition& c);
// Consent, analytics, sweepstakes, shop, adverts and sales.
void CreateBusinessServices(Composition& c);
// Parts of the business services.
void CreateAnalyticsServices(Composition& c);
void CreateShopAndSales(Composition& c);
void CreateAdServices(Composition& c);
// Deleting the player's data, the help desk and ratings.
void CreateSupportServices(Composition& c);
// The parts of the set-up that wait for the network, and which of them starts after which.
void SetupDeferredServiceInitialisations(Composition& c);
// What needs nearly everything else: versions, support, playing on, achievements.
void CreateLateServices(Composition& c);
// The testers' menu and what its pages need. A Production build has none of it.
void CreateDebugServices(Composition& c);
// A part of the debug services: the bot that plays levels.
void CreateLevelAutobot(Composition& c);

}  // namespace bootstrap
