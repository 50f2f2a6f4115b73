#include "engine/sound/sound_clip.h"

#include "engine/base/log.h"
#include "engine/sound/sound_reader.h"

namespace engine {

SoundClip::SoundClip(std::string bytes) {
    SoundFile file(bytes);
    m_rate = file.Rate();
    m_channelCount = file.ChannelCount();
    m_frameCount = file.FrameCount();
    if (m_channelCount > 2) throw Error("A sound with more than two channels can't be played");
    if (m_frameCount <= 0 || m_frameCount > k_longestSeconds * m_rate) throw Error("The sound's length can't be told");
    if (m_frameCount > k_longestDecodedSeconds * m_rate) {
        m_bytes = std::move(bytes);
        return;
    }
    m_samples.resize(static_cast<std::size_t>(m_frameCount * m_channelCount));
    m_frameCount = file.Read(m_samples.data(), m_frameCount);
    if (m_frameCount <= 0) throw Error("The sound is empty");
    m_samples.resize(static_cast<std::size_t>(m_frameCount * m_channelCount));
}

}  // namespace engine
