/*
 * Owns the highlighting services and hands each canvas change and update to them in the order of
 * m_services. The finder stands first there, so its update runs before those of the services that
 * were built on it.
 */
#include "game/tutorial/highlighting/game_highlighting_system.h"

#include <algorithm>

#include "engine/app/engine.h"
#include "kit/framework/roots/app_mono.h"

namespace tutorial {

GameHighlightingSystem::GameHighlightingSystem(engine::Engine& engine, content::ContentAbstractionSystem& cas)
    : m_finder(engine.GetStage()),
      m_masking(m_finder, engine.Time()),
      m_pointer(m_finder, engine.Time()),
      m_arrows(m_finder, engine.Clock()),
      m_textBoxes(cas) {}

engine::Maybe<GameHighlightingSystem> GameHighlightingSystem::Find() {
    const auto app = framework::AppMono::Instance();
    return app ? app->GetServiceManager().GetService<GameHighlightingSystem>() : nullptr;
}

bool GameHighlightingSystem::Highlighting() const { return std::ranges::any_of(m_services, &IHighlightingService::Highlighting); }

void GameHighlightingSystem::UnregisterCanvasMono(HighlightingCanvasMono& canvas) {
    // A canvas that was replaced may unregister late, and must not take its successor away.
    if (m_canvas.Get() == &canvas) SetCanvas(nullptr);
}

void GameHighlightingSystem::SetCanvas(engine::Maybe<HighlightingCanvasMono> canvas) {
    // The exchange yields the former canvas, so registering the same one twice doesn't reach the
    // services.
    if (std::exchange(m_canvas, canvas) == canvas) return;
    for (IHighlightingService* service : m_services) service->OnCanvasMonoChanged(canvas);
}

void GameHighlightingSystem::Update() {
    for (IHighlightingService* service : m_services) service->Update();
}

}  // namespace tutorial
