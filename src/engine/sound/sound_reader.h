#pragma once

#include <cstdint>
#include <memory>
#include <string>
#include <vector>

#include "engine/sound/sound_clip.h"

namespace engine {

// A sound file's samples, decoded bit by bit. Throws when the bytes are no sound.
class SoundFile {
public:
    explicit SoundFile(const std::string& bytes);
    ~SoundFile();

    int Rate() const;
    int ChannelCount() const;
    std::int64_t FrameCount() const;

    // Reads the next frames into `target`. Returns how many there were, which is fewer than asked for at the file's end.
    std::int64_t Read(std::int16_t* target, std::int64_t frameCount);
    void Rewind();

private:
    struct Opened;
    std::unique_ptr<Opened> m_opened;
};

// Goes through a clip for one voice. A frame is one sample of each channel.
class SoundReader {
public:
    explicit SoundReader(std::shared_ptr<SoundClip> clip);

    // The next samples; fewer at the end, where a looping sound starts again without a gap.
    std::vector<std::int16_t> Read(std::int64_t frameCount, bool isLooping);
    const SoundClip& Clip() const { return *m_clip; }
    // Whether the clip is decoded as it plays.
    bool IsStream() const;

private:
    std::int64_t ReadOn(std::int16_t* target, std::int64_t frameCount);
    void Rewind();

    std::shared_ptr<SoundClip> m_clip;
    std::unique_ptr<SoundFile> m_file;  // the file of a clip that is decoded as it plays; opened at the first read
    std::int64_t m_place = 0;
};

}  // namespace engine
