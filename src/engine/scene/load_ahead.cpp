/*
 * Runs as one routine that starts with the component, waits for the delay and then goes through
 * the patterns in turn.
 */
#include "engine/scene/load_ahead.h"

#include <fnmatch.h>

#include "engine/app/engine.h"
#include "engine/assets/assets.h"
#include "engine/data/fields.h"
#include "engine/data/type_registry.h"

namespace engine {

static const Registered<LoadAhead> s_loadAhead;

void LoadAhead::Describe(Fields& f) { f("Delay", m_delay)("Paths", m_paths); }

void LoadAhead::OnStarted() { StartRoutine(Load()); }

Routine LoadAhead::Load() {
    co_yield WaitSeconds{m_delay};
    Assets& assets = GetEngine().GetAssets();
    for (const std::string& pattern : m_paths) {
        for (const std::string& path : assets.List(pattern.substr(0, pattern.rfind('/', pattern.find('*'))))) {
            // Without flags, a star matches slashes too.
            if (fnmatch(pattern.c_str(), path.c_str(), 0) != 0) continue;
            m_loaded.push_back(assets.LoadAny(path));
            co_yield k_nextFrame;
        }
    }
}

}  // namespace engine
