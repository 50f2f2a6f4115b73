#pragma once

#include <glm/vec4.hpp>
#include <memory>
#include <string>

#include "engine/animation/ease.h"
#include "engine/assets/asset.h"
#include "engine/base/list.h"
#include "engine/data/operation.h"
#include "engine/data/value.h"

namespace engine {

class DataType;

// A movement: values of a tree of objects over time, and calls made on the way.
//
//     {"Type": "Clip", "Data": {"Length": 0.3, "Tracks": [
//         {"Object": "Panel", "Field": "Scale.x", "Keys": [{"Time": 0, "Value": 0}, {"Time": 0.3, "Value": 1, "Ease": "OutBack"}]},
//         {"Object": "Panel", "Field": "Image.Colour", "Keys": [{"Time": 0, "Value": "#FFFFFF00"}, {"Time": 0.1, "Value": "#FFFFFF"}]}],
//       "Events": [{"Time": 0.1, "Name": "PlaySfxWithData", "Asset": "Audio/PopupOpen"}]}}
//
// A field is Position, Rotation (degrees), Scale, Active, a member of the rectangle's placement ("AnchoredPosition"),
// or a described member of a component, "Image.Colour"; "Image.Enabled" switches the component. One number of a field
// is named by its letter: "Position.y".
class Clip : public Asset {
public:
    struct Key {
        float time = 0;
        Value value;
        Ease ease = Ease::Linear;  // how the value gets here from the key before

        void Describe(Fields& f);
    };
    struct Track {
        std::string object;  // its path from the player's object; empty for that object itself
        std::string field;
        List<Key> keys;  // by time

        void Describe(Fields& f);
        // The keys' values as the clip's targets want them, made once by the first player: numbers for what glides, and
        // else values of the target's type.
        List<glm::vec4> numbers;
        List<std::shared_ptr<void>> values;
        const DataType* valueType = nullptr;
    };

    float Length() const { return m_length; }
    bool IsLooping() const { return m_isLooping; }
    List<Track>& Tracks() { return m_tracks; }
    const List<OperationCall>& Events() const { return m_events; }

    void Describe(Fields& f) override;
    void Read(const Value& data, AssetReader& reader) override;

private:
    float m_length = 0;
    bool m_isLooping = false;
    List<Track> m_tracks;
    List<OperationCall> m_events;
};

}  // namespace engine
