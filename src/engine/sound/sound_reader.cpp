#include "engine/sound/sound_reader.h"

#include <cstring>
#include <sndfile.h>

#include "engine/base/log.h"

namespace engine {

struct SoundFile::Opened {
    const std::string& bytes;
    sf_count_t place = 0;
    SF_INFO info{};
    SNDFILE* file = nullptr;
};

namespace {

// Callbacks through which the sound library reads a file's bytes from memory.
template <class Opened>
SF_VIRTUAL_IO MemoryFile() {
    return {
        [](void* data) { return static_cast<sf_count_t>(static_cast<Opened*>(data)->bytes.size()); },
        [](sf_count_t offset, int whence, void* data) {
            auto& opened = *static_cast<Opened*>(data);
            const auto size = static_cast<sf_count_t>(opened.bytes.size());
            const sf_count_t from = whence == SEEK_SET ? 0 : whence == SEEK_CUR ? opened.place : size;
            return opened.place = std::clamp<sf_count_t>(from + offset, 0, size);
        },
        [](void* target, sf_count_t count, void* data) {
            auto& opened = *static_cast<Opened*>(data);
            count = std::min(count, static_cast<sf_count_t>(opened.bytes.size()) - opened.place);
            std::memcpy(target, opened.bytes.data() + opened.place, static_cast<std::size_t>(count));
            opened.place += count;
            return count;
        },
        nullptr,
        [](void* data) { return static_cast<Opened*>(data)->place; },
    };
}

}  // namespace

SoundFile::SoundFile(const std::string& bytes) : m_opened(new Opened{.bytes = bytes}) {
    SF_VIRTUAL_IO memory = MemoryFile<Opened>();
    m_opened->file = sf_open_virtual(&memory, SFM_READ, &m_opened->info, m_opened.get());
    if (!m_opened->file) throw Error(std::string("This is no sound that can be played: ") + sf_strerror(nullptr));
}

SoundFile::~SoundFile() { sf_close(m_opened->file); }

int SoundFile::Rate() const { return m_opened->info.samplerate; }
int SoundFile::ChannelCount() const { return m_opened->info.channels; }
std::int64_t SoundFile::FrameCount() const { return m_opened->info.frames; }
std::int64_t SoundFile::Read(std::int16_t* target, std::int64_t frameCount) { return sf_readf_short(m_opened->file, target, frameCount); }
void SoundFile::Rewind() { sf_seek(m_opened->file, 0, SEEK_SET); }

SoundReader::SoundReader(std::shared_ptr<SoundClip> clip) : m_clip(std::move(clip)) {}

bool SoundReader::IsStream() const { return m_clip->Data().samples.empty(); }

std::vector<std::int16_t> SoundReader::Read(std::int64_t frameCount, bool isLooping) {
    const auto channels = static_cast<std::size_t>(m_clip->ChannelCount());
    std::vector<std::int16_t> samples(static_cast<std::size_t>(frameCount) * channels);
    std::int64_t done = 0;
    bool isAtStart = m_place == 0;
    while (done < frameCount) {
        const std::int64_t got = ReadOn(samples.data() + static_cast<std::size_t>(done) * channels, frameCount - done);
        done += got;
        if (got > 0) {
            isAtStart = false;
        } else if (isLooping && !isAtStart) {
            Rewind();
            isAtStart = true;
        } else {
            break;
        }
    }
    samples.resize(static_cast<std::size_t>(done) * channels);
    return samples;
}

std::int64_t SoundReader::ReadOn(std::int16_t* target, std::int64_t frameCount) {
    if (IsStream()) {
        if (!m_file) m_file = std::make_unique<SoundFile>(m_clip->Data().bytes);
        const std::int64_t got = m_file->Read(target, frameCount);
        m_place += got;
        return got;
    }
    const std::int64_t got = std::min(frameCount, m_clip->Data().frameCount - m_place);
    const std::int64_t channels = m_clip->ChannelCount();
    std::copy_n(m_clip->Data().samples.begin() + m_place * channels, got * channels, target);
    m_place += got;
    return got;
}

void SoundReader::Rewind() {
    m_place = 0;
    if (m_file) m_file->Rewind();
}

}  // namespace engine
