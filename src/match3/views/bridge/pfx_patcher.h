#pragma once

#include <memory>
#include <string>
#include <string_view>
#include <vector>

#include "engine/base/ref.h"
#include "engine/scene/component.h"

namespace engine {
class Template;
struct OperationCall;
}  // namespace engine

namespace match3 {

class EntityViewMono;

// Lets the clips of many views name an effect by a short name, for which each view's template has its own.
class PFXPatcher : public engine::Component {
public:
    struct PFXInfo {
        std::string referenceName;
        engine::Shared<engine::Template> reference;
        engine::Ref<engine::SceneObject> spawnParent;  // the object at which the effect is made, instead of at the view

        void Describe(engine::Fields& f);
    };

    // Clips call these: they do what the view's operations without "Patched" do, the call's text being the short name.
    void PlayPFXPatched(const engine::OperationCall& event);
    void PlayPFXOncePatched(const engine::OperationCall& event);
    void CreateChildPFXPatched(const engine::OperationCall& event);
    void CreateChildPFXOncePatched(const engine::OperationCall& event);
    void DestroyManagedPFXPatched(const engine::OperationCall& event);

    void Describe(engine::Fields& f) override;

private:
    const PFXInfo* TryGetReference(std::string_view referenceName) const;
    void Forward(const engine::OperationCall& event, void (EntityViewMono::*operation)(const engine::OperationCall&));

    engine::Ref<EntityViewMono> m_view;
    std::vector<PFXInfo> m_pfxReferences;
};

}  // namespace match3
