#pragma once

#include "engine/base/life.h"
#include "engine/scene/component.h"
#include "kit/framework/services/service_manager.h"

namespace framework {

// What the app's root and a scene's root have in common: a life that all their objects belong to, and services, to which
// they pass on what the engine tells them.
class BaseMono : public engine::Component,
                 public engine::IUpdated,
                 public engine::IFixedUpdated,
                 public engine::ILateUpdated,
                 public engine::IAppListener {
public:
    engine::Life& GetLife() { return m_life; }
    ServiceManager& GetServiceManager() { return m_serviceManager; }

    // Whether the app quits; set before the services hear of it.
    bool IsAppQuitting() const { return m_isAppQuitting; }

protected:
    // Makes what the root owns. The game's roots call the framework's version first.
    virtual void Create() {}
    // Called once, just before the first frame: the place for what starts the scene.
    virtual void Kickstart() {}

    void OnStarted() override { Kickstart(); }
    void OnUpdate() override;
    void OnFixedUpdate() override { m_serviceManager.FixedUpdateServices(); }
    void OnLateUpdate() override { m_serviceManager.LateUpdateServices(); }
    void OnAppPaused(bool paused) override;
    void OnAppFocused(bool focused) override;
    void OnAppQuit() override;

    // Discards a second root where only one may be: it is taken out at the end of the frame and does nothing until then.
    void Discard();

private:
    ServiceManager m_serviceManager;
    engine::Life m_life;
    bool m_isAppQuitting = false;
};

}  // namespace framework
