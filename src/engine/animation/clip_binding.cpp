#include "engine/animation/clip_binding.h"

#include <cmath>
#include <cstring>

#include "engine/assets/asset_reader.h"
#include "engine/base/colour.h"
#include "engine/data/members.h"
#include "engine/scene/scene_object.h"

namespace engine {

namespace {

// The index of the component that a letter names: "y" is 1, "b" is 2. None for any other text.
std::optional<int> PlaceOf(std::string_view letter) {
    if (letter.size() != 1) return std::nullopt;
    for (const std::string_view letters : {"xyzw", "rgba"}) {
        if (const auto place = letters.find(letter); place != letters.npos) return static_cast<int>(place);
    }
    return std::nullopt;
}

// Takes the part before the first point off the text's front, and returns it.
std::string_view TakeWord(std::string_view& text) {
    const auto point = text.find('.');
    const std::string_view word = text.substr(0, point);
    text.remove_prefix(point == text.npos ? text.size() : point + 1);
    return word;
}

glm::vec4 ReadNumbers(const Value& from, int count) {
    glm::vec4 numbers{0};
    if (from.IsText()) {
        const auto colour = Colour::ParseHex(from.AsText());
        if (!colour || count != 4) DataReader::Fail("\"" + from.AsText() + "\" does not fit here");
        return {colour->r, colour->g, colour->b, colour->a};
    }
    if (!from.IsArray()) {
        if (count != 1) DataReader::Fail("expected " + std::to_string(count) + " numbers");
        numbers.x = static_cast<float>(from.AsNumber());
        return numbers;
    }
    if (from.AsArray().size() != static_cast<std::size_t>(count)) DataReader::Fail("expected " + std::to_string(count) + " numbers");
    for (int i = 0; i < count; ++i) numbers[i] = static_cast<float>(from.AsArray()[static_cast<std::size_t>(i)].AsNumber());
    return numbers;
}

// Whether the track starts from the value that its member has when the clip begins, as a first key without a value says.
bool BeginsWhereItIs(const Clip::Track& track) { return track.keys.size() > 1 && track.keys.front().value.IsNull(); }

}  // namespace

ClipBinding::ClipBinding(SceneObject& root, std::shared_ptr<Clip> clip, AssetReader& reader) : m_clip(std::move(clip)) {
    for (Clip::Track& track : m_clip->Tracks()) {
        const std::string name = "the track \"" + track.object + "\" " + track.field + " of the clip " + m_clip->Name();
        const auto object = track.object.empty() ? Maybe(root) : root.FindChild(track.object);
        Channel channel{.track = &track, .object = object.Get()};
        if (!object || track.keys.empty() || !FindTarget(channel, track.field)) {
            reader.AddProblem(name + " finds nothing to move");
            m_isComplete = false;
            continue;
        }
        try {
            if (!ReadValues(channel, reader)) continue;
        } catch (const DataError& error) {
            reader.AddProblem(name + ": " + error.what());
            continue;
        }
        m_channels.push_back(channel);
        const bool isMember = channel.member != nullptr;
        if (isMember && std::find(m_changed.begin(), m_changed.end(), channel.component) == m_changed.end()) {
            m_changed.emplace_back(channel.component);
        }
    }
}

bool ClipBinding::FindTarget(Channel& channel, std::string_view field) {
    channel.target = Target::Other;
    const std::string_view word = TakeWord(field);
    if (word == "Active") {
        channel.target = Target::Active;
    } else if (!FindInObject(channel, word) && !FindInComponent(channel, word, TakeWord(field))) {
        return false;
    }
    channel.count = channel.size;
    if (field.empty()) return true;
    const auto place = PlaceOf(field);
    if (!place || *place >= channel.size) return false;
    channel.first = *place;
    channel.count = 1;
    return true;
}

bool ClipBinding::FindInObject(Channel& channel, std::string_view field) {
    constexpr std::pair<std::string_view, Target> k_vectors[] = {
        {"Position", Target::Position}, {"Rotation", Target::Rotation}, {"Scale", Target::Scale}};
    constexpr std::pair<std::string_view, glm::vec2 RectPlacement::*> k_placement[] = {
        {"AnchorMin", &RectPlacement::anchorMin},
        {"AnchorMax", &RectPlacement::anchorMax},
        {"Pivot", &RectPlacement::pivot},
        {"AnchoredPosition", &RectPlacement::anchoredPosition},
        {"SizeDelta", &RectPlacement::sizeDelta}};
    for (const auto& [name, target] : k_vectors) {
        if (name != field) continue;
        channel.target = target;
        channel.size = 3;
    }
    for (const auto& [name, member] : k_placement) {
        if (name != field || !channel.object->HasRect()) continue;
        channel.target = Target::Placement;
        channel.placement = member;
        channel.size = 2;
    }
    return channel.size > 0;
}

bool ClipBinding::FindInComponent(Channel& channel, std::string_view type, std::string_view field) {
    channel.component = channel.object->FindByTypeName(type).Get();
    if (!channel.component) return false;
    if (field == "Enabled") {
        channel.target = Target::Enabled;
        return true;
    }
    const auto member = FindMember(*channel.component, field);
    if (member) FindMemberTarget(channel, *member);
    return member.has_value();
}

void ClipBinding::FindMemberTarget(Channel& channel, const FoundMember& member) {
    channel.member = member.address;
    channel.type = member.type;
    if (member.As<float>()) channel.size = 1;
    if (member.As<glm::vec2>()) channel.size = 2;
    if (member.As<glm::vec3>()) channel.size = 3;
    if (member.As<glm::vec4>() || member.As<Colour>()) channel.size = 4;
    if (channel.size > 0) channel.target = Target::Floats;
    if (member.As<int>()) {
        channel.target = Target::Integer;
        channel.size = 1;
    }
}

bool ClipBinding::ReadValues(Channel& channel, AssetReader& reader) {
    Clip::Track& track = *channel.track;
    if (channel.size > 0) {
        if (!track.numbers.empty()) return true;
        List<glm::vec4> numbers;
        if (BeginsWhereItIs(track)) numbers.push_back(glm::vec4(0));
        for (std::size_t i = numbers.size(); i < track.keys.size(); ++i) {
            numbers.push_back(ReadNumbers(track.keys[i].value, channel.count));
        }
        track.numbers = std::move(numbers);
        return true;
    }
    const DataType& type = channel.type ? *channel.type : TypeOf<bool>();
    channel.type = &type;
    if (!track.values.empty()) return track.valueType == &type;
    List<std::shared_ptr<void>> values;
    for (const Clip::Key& key : track.keys) {
        values.push_back(type.Make());
        if (!values.back()) DataReader::Fail("clips can't change this member");
        type.Read(values.back().get(), key.value, reader);
    }
    track.values = std::move(values);
    track.valueType = &type;
    return true;
}

bool ClipBinding::IsComplete() const {
    return m_isComplete && std::all_of(m_channels.begin(), m_channels.end(), [](const Channel& channel) { return bool(channel.object); });
}

void ClipBinding::Restart() {
    for (Channel& channel : m_channels) {
        channel.isSwitched = false;
        if (channel.size > 0 && channel.object && BeginsWhereItIs(*channel.track)) channel.start = CurrentNumbers(channel);
    }
}

void ClipBinding::Pose(float time, float weight) {
    for (Channel& channel : m_channels) {
        if (!channel.object) continue;
        SeekKey(channel, time);
        if (channel.size > 0) {
            Glide(channel, NumbersAt(channel, time), weight);
        } else if (!channel.isSwitched) {
            channel.isSwitched = true;
            Switch(channel);
        }
    }
}

void ClipBinding::AddCurrentPose(Clip& pose) const {
    for (const Channel& channel : m_channels) {
        const auto isSame = [&](const Clip::Track& track) {
            return track.object == channel.track->object && track.field == channel.track->field;
        };
        if (std::any_of(pose.Tracks().begin(), pose.Tracks().end(), isSame)) continue;
        Clip::Track track{.object = channel.track->object, .field = channel.track->field, .keys = {Clip::Key{}}};
        if (channel.size > 0) {
            track.numbers.push_back(CurrentNumbers(channel));
        } else {
            track.values.push_back(CurrentValue(channel));
            track.valueType = channel.type;
        }
        pose.Tracks().push_back(std::move(track));
    }
}

std::shared_ptr<void> ClipBinding::CurrentValue(const Channel& channel) {
    if (channel.target == Target::Active) return std::make_shared<bool>(channel.object->IsActive());
    if (channel.target == Target::Enabled) return std::make_shared<bool>(channel.component->IsEnabled());
    std::shared_ptr<void> value = channel.type->Make();
    channel.type->Assign(value.get(), channel.member);
    return value;
}

void ClipBinding::NotifyComponents() const {
    for (const Ref<Component>& changed : m_changed) {
        Component* component = changed.Get();
        if (component && component->m_isCreated) Guarded(*component, "OnFieldsAnimated", [&] { component->OnFieldsAnimated(); });
    }
}

void ClipBinding::SeekKey(Channel& channel, float time) {
    const List<Clip::Key>& keys = channel.track->keys;
    const std::size_t before = channel.key;
    while (channel.key + 1 < keys.size() && keys[channel.key + 1].time <= time) ++channel.key;
    while (channel.key > 0 && keys[channel.key].time > time) --channel.key;
    if (channel.key != before) channel.isSwitched = false;
}

glm::vec4 ClipBinding::CurrentNumbers(const Channel& channel) {
    const glm::vec4 all = Load(channel);
    glm::vec4 numbers{0};
    for (int i = 0; i < channel.count; ++i) numbers[i] = all[channel.first + i];
    return numbers;
}

glm::vec4 ClipBinding::NumbersOf(const Channel& channel, std::size_t key) {
    return key == 0 && BeginsWhereItIs(*channel.track) ? channel.start : channel.track->numbers[key];
}

glm::vec4 ClipBinding::NumbersAt(const Channel& channel, float time) {
    const Clip::Track& track = *channel.track;
    const Clip::Key& key = track.keys[channel.key];
    if (time <= key.time || channel.key + 1 == track.keys.size()) return NumbersOf(channel, channel.key);
    const Clip::Key& next = track.keys[channel.key + 1];
    const float share = (time - key.time) / (next.time - key.time);
    return glm::mix(NumbersOf(channel, channel.key), track.numbers[channel.key + 1], Eased(next.ease, share));
}

void ClipBinding::Glide(const Channel& channel, const glm::vec4& numbers, float weight) {
    if (weight >= 1 && channel.count == channel.size) {
        Store(channel, numbers);
        return;
    }
    glm::vec4 mixed = Load(channel);
    for (int i = 0; i < channel.count; ++i) {
        float& number = mixed[channel.first + i];
        float difference = numbers[i] - number;
        if (channel.target == Target::Rotation) difference = std::remainder(difference, 360.f);
        number = weight >= 1 ? numbers[i] : number + difference * weight;
    }
    Store(channel, mixed);
}

void ClipBinding::Switch(Channel& channel) {
    const void* value = channel.track->values[channel.key].get();
    if (channel.target == Target::Other) {
        channel.type->Assign(channel.member, value);
        return;
    }
    const bool isOn = *static_cast<const bool*>(value);
    if (channel.target == Target::Active) {
        channel.object->SetActive(isOn);
    } else {
        channel.component->SetEnabled(isOn);
    }
}

glm::vec4 ClipBinding::Load(const Channel& channel) {
    const SceneObject& object = *channel.object;
    glm::vec4 numbers{0};
    switch (channel.target) {
        case Target::Position: return {object.LocalPosition(), 0};
        case Target::Rotation: return {object.LocalEuler(), 0};
        case Target::Scale: return {object.LocalScale(), 0};
        case Target::Placement: return {object.Placement().*channel.placement, 0, 0};
        case Target::Integer: return {*static_cast<const int*>(channel.member), 0, 0, 0};
        default: std::memcpy(&numbers, channel.member, sizeof(float) * static_cast<std::size_t>(channel.size)); return numbers;
    }
}

void ClipBinding::Store(const Channel& channel, const glm::vec4& numbers) {
    SceneObject& object = *channel.object;
    switch (channel.target) {
        case Target::Position: object.SetLocalPosition(numbers); break;
        case Target::Rotation: object.SetLocalEuler(numbers); break;
        case Target::Scale: object.SetLocalScale(numbers); break;
        case Target::Placement: {
            RectPlacement placement = object.Placement();
            placement.*channel.placement = numbers;
            object.SetPlacement(placement);
            break;
        }
        case Target::Integer: *static_cast<int*>(channel.member) = static_cast<int>(std::lround(numbers.x)); break;
        default: std::memcpy(channel.member, &numbers, sizeof(float) * static_cast<std::size_t>(channel.size));
    }
}

}  // namespace engine
