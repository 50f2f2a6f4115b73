#pragma once

#include "engine/base/ref.h"
#include "kit/framework/roots/base_mono.h"

namespace framework {

// The app's root: made with the first scene, it stays for the whole run and owns the services that outlive scenes. There
// is one; a scene that brings its own, so that it can be started by itself, finds that one destroyed.
class AppMono : public BaseMono {
public:
    static constexpr int k_orderNumber = -1010;

    static engine::Maybe<AppMono> Instance() { return s_instance.Get(); }
    // A service of the app, for code that is handed none, such as testers' pages.
    template <class T>
    static engine::Maybe<T> Service() {
        return Instance()->GetServiceManager().GetService<T>();
    }

    int OrderNumber() const override { return k_orderNumber; }
    void Describe(engine::Fields& f) override;

    // Called by the scene's root when its own late services are done.
    void VeryLateUpdate() { GetServiceManager().VeryLateUpdateServices(); }

protected:
    // Makes the services. The flow spies and the app's own flow come first in every event.
    void Create() override;
    void OnCreated() override;

private:
    static engine::Ref<AppMono> s_instance;

    bool m_suppressDuplicateInstanceErrors = false;
};

}  // namespace framework
