#pragma once

#include <memory>
#include <string_view>

#include "engine/animation/clip.h"
#include "engine/base/list.h"
#include "engine/scene/component.h"

namespace engine {

// One clip that is being played. It ceases to exist, and every Ref to it reads as absent, when the clip has ended.
class ClipPlayback : public Living {
public:
    const Clip& GetClip() const { return *m_clip; }

    // 1 is the clip's own speed, 0 holds it.
    float speed = 1;
    // Seconds into the clip.
    float time = 0;
    bool isLooping = false;

    float NormalisedTime() const { return m_clip->Length() > 0 ? time / m_clip->Length() : 1; }
    void SetNormalisedTime(float share) { time = share * m_clip->Length(); }

private:
    friend class ClipPlayer;
    class Binding;

    std::shared_ptr<Clip> m_clip;
    std::shared_ptr<Binding> m_binding;  // where the tracks' values go
    float m_weight = 1;
    float m_fadePerSecond = 0;
};

// Plays clips on its object and the objects below. A call to Play makes IsPlaying true at once; the clip's last pose
// stays when it ends; switching the object off ends playback. Of two clips at once the later one wins for each field.
class ClipPlayer : public Component {
public:
    ClipPlayer();
    ~ClipPlayer() override;

    // The clip that Play() without a name plays; setting one makes it known by its name.
    std::shared_ptr<Clip> DefaultClip() const { return m_defaultClip; }
    void SetDefaultClip(std::shared_ptr<Clip> clip);
    void AddClip(std::shared_ptr<Clip> clip);
    Maybe<Clip> FindClip(std::string_view name) const;

    // Replaces what plays, from the start. An unknown name plays nothing and answers false.
    bool Play();
    bool Play(std::string_view name);
    // Beside what plays already.
    Maybe<ClipPlayback> PlayAlongside(std::shared_ptr<Clip> clip);
    // Blends from what plays to this one.
    bool CrossFade(std::string_view name, float seconds);
    void Stop();

    bool IsPlaying() const;
    bool IsPlaying(std::string_view name) const;
    Maybe<ClipPlayback> Playback(std::string_view name) const;

    // Poses at once as the clip has it at that time, without playing it or making its calls.
    void Sample(const std::shared_ptr<Clip>& clip, float seconds);

    void Describe(Fields& f) override;

protected:
    void OnEnabled() override;
    void OnDisabled() override;

private:
    friend class ClipPlayers;

    void Advance(float seconds);

    std::shared_ptr<Clip> m_defaultClip;
    List<std::shared_ptr<Clip>> m_clips;
    bool m_playsAutomatically = false;
    List<std::unique_ptr<ClipPlayback>> m_playing;
};

// All players that are switched on, advanced together once a frame.
class ClipPlayers {
public:
    void Advance(float seconds);

private:
    friend class ClipPlayer;

    List<ClipPlayer*> m_players;
};

}  // namespace engine
