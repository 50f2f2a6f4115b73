#pragma once

namespace engine {
class ParticleSystem;
enum class ParticleStop;
}  // namespace engine

namespace foundation {

class ParticleSystemUtils {
public:
    // Lets every living particle fade within so many seconds, so that all end together.
    static void Stop(engine::ParticleSystem& system, bool withChildren, float remainingLife, engine::ParticleStop stop);
};

}  // namespace foundation
