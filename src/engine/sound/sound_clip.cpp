#include "engine/sound/sound_clip.h"

#include "engine/base/job_thread.h"
#include "engine/base/log.h"
#include "engine/sound/sound_reader.h"

namespace engine {

SoundClip::SoundClip(std::string bytes, JobThread* decoder) {
    if (!bytes.starts_with("OggS") && !bytes.starts_with("RIFF")) throw Error("This is no sound that can be played");
    constexpr int k_longestDecodedSeconds = 5;
    // the bytes are moved and not copied: music has a megabyte of them
    auto decode = [bytes = std::move(bytes), longest = decoder ? k_longestDecodedSeconds : 0]() mutable {
        return Decode(std::move(bytes), longest);
    };
    m_decoding = decoder ? decoder->Start(std::move(decode)) : std::async(std::launch::deferred, std::move(decode)).share();
}

SoundClip::Recording SoundClip::Decode(std::string bytes, int longestDecodedSeconds) {
    constexpr std::int64_t k_longestSeconds = 24 * 3600;
    SoundFile file(bytes);
    Recording made{.rate = file.Rate(), .channelCount = file.ChannelCount(), .frameCount = file.FrameCount(), .samples = {}};
    if (made.channelCount > 2) throw Error("A sound with more than two channels can't be played");
    if (made.frameCount <= 0 || made.frameCount > k_longestSeconds * made.rate) throw Error("The sound's length can't be told");
    if (made.frameCount > std::int64_t{longestDecodedSeconds} * made.rate) {
        made.bytes = std::move(bytes);
        return made;
    }
    made.samples.resize(static_cast<std::size_t>(made.frameCount * made.channelCount));
    made.frameCount = file.Read(made.samples.data(), made.frameCount);
    if (made.frameCount <= 0) throw Error("The sound is empty");
    made.samples.resize(static_cast<std::size_t>(made.frameCount * made.channelCount));
    return made;
}

const SoundClip::Recording& SoundClip::Data() const {
    static const Recording s_silence;
    if (!m_data) {
        m_data = &s_silence;
        Guarded("The sound " + Path(), [this] { m_data = &m_decoding.get(); });
    }
    return *m_data;
}

}  // namespace engine
