#include "engine/animation/clip.h"

#include "engine/assets/asset_reader.h"
#include "engine/data/fields.h"
#include "engine/data/type_registry.h"

namespace engine {

namespace {

const Registered<Clip> s_clip;

}  // namespace

void Clip::Key::Describe(Fields& f) { f("Time", time)("Value", value)("Ease", ease, FieldStyle::ByName); }

void Clip::Track::Describe(Fields& f) { f("Object", object)("Field", field)("Keys", keys); }

void Clip::Describe(Fields& f) { f("Length", m_length)("Loop", m_isLooping)("Tracks", m_tracks)("Events", m_events); }

void Clip::Read(const Value& data, AssetReader& reader) {
    Asset::Read(data, reader);
    if (m_length <= 0) reader.AddProblem("the clip has no length");
    for (const Track& track : m_tracks) {
        const auto isLater = [](const Key& a, const Key& b) { return a.time < b.time; };
        if (track.keys.empty() || !std::is_sorted(track.keys.begin(), track.keys.end(), isLater) || track.keys.back().time > m_length) {
            reader.AddProblem("the keys of \"" + track.object + "\" " + track.field + " do not follow each other within the clip");
        }
    }
    float earliest = 0;
    for (const OperationCall& event : m_events) {
        if (event.time < earliest || event.time > m_length) {
            reader.AddProblem("the event \"" + event.name + "\" does not follow the others within the clip");
        }
        earliest = event.time;
    }
}

}  // namespace engine
