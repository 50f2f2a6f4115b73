#pragma once

#include <memory>
#include <string>

#include "engine/assets/asset.h"
#include "engine/base/list.h"
#include "engine/scene/component.h"

namespace engine {

// Loads what later screens show all at once, one asset a frame, while nobody waits for it, and keeps it as long as the object lives.
class LoadAhead : public Component {
public:
    void Describe(Fields& f) override;

protected:
    void OnStarted() override;

private:
    Routine Load();

    float m_delay = 0;          // in seconds
    List<std::string> m_paths;  // the assets' paths, in which * stands for anything: "Tokens/*"
    List<std::shared_ptr<Asset>> m_loaded;
};

}  // namespace engine
