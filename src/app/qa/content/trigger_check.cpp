/*
 * Finds sounds that nothing sets off and buttons that make no sound, by reading the templates as
 * data without running them. The constructor flattens each template into parts, one for each
 * object, and notes the clips that name PlaySfx. Find then goes through the parts and searches the
 * whole list for something that plays each one's sound. The list must be complete before that
 * search, because a sound may be played from a template that is read later.
 */
#include <algorithm>
#include <fmt/core.h>

#include "app/qa/content/content_check.h"
#include "app/qa/content/names.h"

namespace qa {

namespace {

constexpr std::string_view k_trigger = "AudioTrigger", k_play = "PlaySfx";

// Folders whose templates aren't checked: the kit's own parts, and what only testers see.
constexpr std::string_view k_unchecked[] = {"Kit/Parts/", "Debug/", "Demos/", "StandIns/"};

// One object of a template, by what its data says but for its children.
struct Part {
    std::string file;
    std::string name;  // empty for the root
    std::string madeFrom;
    Words texts;
    bool hasSound = false;  // whether it has a sound that plays only when something triggers it
    bool isSilentButton = false;
};

// Gathers text values at any depth, but not member names. Children are left out wherever they
// occur, so that a child's texts count for its own part and not for the parent's.
void AddTexts(const Value& value, Words& texts) {
    if (value.IsText()) texts.insert(value.AsText());
    if (value.IsArray()) {
        for (const Value& one : value.AsArray()) AddTexts(one, texts);
    }
    if (!value.IsObject()) return;
    for (const auto& [name, member] : value.AsObject()) {
        if (name != "Children") AddTexts(member, texts);
    }
}

bool IsA(const Value& component, std::string_view type) { return Required(component, "Type").AsText() == type; }

bool HasWaitingSound(const Value& component) {
    const Value& data = MemberAt(component, {"Data"});
    return IsA(component, k_trigger) && data.Find("AudioData") && !data.Find("PlayOnEnable");
}

void AddParts(const std::string& file, const Value& object, bool isRoot, std::vector<Part>& parts) {
    const auto textOf = [&](const char* member) { return object.Find(member) ? object.Find(member)->AsText() : ""; };
    // This reference holds only until the next part is added, since the vector may then move its
    // elements. That is why the children come last, after everything has been written to the part.
    Part& part = parts.emplace_back(Part{.file = file, .name = isRoot ? "" : textOf("Name"), .madeFrom = textOf("Template")});
    AddTexts(object, part.texts);
    if (const Value* components = object.Find("Components")) {
        const auto has = [&](std::string_view type) {
            return std::ranges::any_of(components->AsArray(), [&](const Value& component) { return IsA(component, type); });
        };
        part.hasSound = std::ranges::any_of(components->AsArray(), HasWaitingSound);
        // The exempt folders matter only for buttons; a waiting sound in them is still reported if
        // nothing plays it.
        part.isSilentButton = has("Button") && !has(k_trigger) &&
                              std::ranges::none_of(k_unchecked, [&](std::string_view folder) { return file.starts_with(folder); });
    }
    if (const Value* children = object.Find("Children")) {
        for (const Value& child : children->AsArray()) AddParts(file, child, false, parts);
    }
}

class TriggerCheck {
public:
    explicit TriggerCheck(const Content& content) {
        for (const auto& [path, file] : ReadRecords(content, "")) {
            const Value* type = file.Find("Type");
            if (type && *type == Value("Template")) AddParts(path, MemberAt(file, {"Data"}), true, m_parts);
            // Clips are kept by path, because IsPlayed compares the texts of a part with these
            // paths.
            if (type && *type == Value("Clip") && TextsIn(MemberAt(file, {"Data"}), "Name").contains(k_play)) m_clips.insert(path);
        }
    }

    Problems Find() const {
        Problems problems;
        for (const Part& part : m_parts) {
            if (part.hasSound && !IsPlayed(part))
                problems.push_back(fmt::format("{}: {}:{}: nothing plays this sound", part.file, part.name, k_trigger));
            if (part.isSilentButton)
                problems.push_back(fmt::format("{}: {}:Button: a button without a sound; if it is to have none, make it of Kit/Parts/Quiet",
                                               part.file, part.name));
        }
        return problems;
    }

private:
    // Whether something plays the sound: a clip of its own object, a call that names the trigger, or another template that is made
    // from this one.
    bool IsPlayed(const Part& part) const {
        // A part called "Coin" gives "Coin:AudioTrigger". That text matches, and so does
        // "Panel/Coin:AudioTrigger", but "BigCoin:AudioTrigger" doesn't, for want of the slash.
        // The root has no name, so only the exact ":AudioTrigger" counts for it.
        const std::string trigger = fmt::format("{}:{}", part.name, k_trigger);
        const auto names = [&](const std::string& text) {
            return text == trigger || (!part.name.empty() && text.ends_with("/" + trigger));
        };
        return std::ranges::any_of(part.texts, [&](const std::string& text) { return m_clips.contains(text); }) ||
               std::ranges::any_of(m_parts, [&](const Part& other) {
                   // Calls by name count only within the same file. A root is also played if a
                   // part made from its template is, which may in turn lead on through further
                   // templates.
                   return (other.file == part.file && std::ranges::any_of(other.texts, names)) ||
                          (part.name.empty() && other.madeFrom == part.file && IsPlayed(other));
               });
    }

    std::vector<Part> m_parts;
    Words m_clips;  // that play their object's sound
};

}  // namespace

Problems CheckTriggers(const Content& content) { return TriggerCheck(content).Find(); }

}  // namespace qa
