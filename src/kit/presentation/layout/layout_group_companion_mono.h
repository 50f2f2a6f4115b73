#pragma once

#include "engine/base/ref.h"
#include "engine/scene/component.h"

namespace engine {
class LayoutGroup;
}

namespace presentation {

// Keeps a layout group switched off, so that it arranges its children only when it is told to.
class LayoutGroupCompanionMono : public engine::Component {
public:
    void ForceUpdate();
    void Describe(engine::Fields& f) override;

protected:
    void OnCreated() override;
    void OnStarted() override;

private:
    engine::Ref<engine::LayoutGroup> m_layoutGroup;  // the own object's when the template names none
    bool m_updateOnAwake = false;
    bool m_updateOnStart = false;
};

}  // namespace presentation
