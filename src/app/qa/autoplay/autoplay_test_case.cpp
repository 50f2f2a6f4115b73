/*
 * Turns JSON into test cases and back. Parse checks the type record of the outer object and
 * deserializes it; Describe then hands the task list to TasksForm, which creates each task by its
 * type name through the registry and lets the task read its own members. Writing takes the same
 * way in reverse. The public functions share Parse and differ in what becomes of an error: one
 * logs and rethrows it, the loading ones give back nothing, and IsTaskListFile answers false.
 */
#include "app/qa/autoplay/autoplay_test_case.h"

#include <algorithm>

#include "engine/assets/assets.h"
#include "engine/base/type_name.h"
#include "engine/data/members.h"
#include "engine/platform/files.h"
#include "kit/foundation/json.h"

namespace qa {

namespace {

using engine::DataReader;
using engine::Value;

constexpr std::string_view k_type = "$type", k_values = "$values";
constexpr std::string_view k_testCaseType = "Quorvel.AutoplayFramework.AutoplayTestCase, Quorvel.AutoplayFramework";

// Reads the type of a task or test case, which stands in the object's first member.
std::optional<std::string> TypeRecord(const Value& object) {
    const Value::Object& members = object.AsObject();
    // The position counts: {"Timeout": 20, "$type": "..."} has no type record for this function,
    // and neither has an empty object.
    return !members.empty() && members[0].name == k_type ? std::optional(members[0].value.AsText()) : std::nullopt;
}

std::unique_ptr<AutoplayTask> ReadTask(const Value& from, DataReader& reader) {
    const std::optional<std::string> type = TypeRecord(from);
    if (!type) reader.Fail("a task needs its \"$type\" as the first member");
    std::unique_ptr<AutoplayTask> task = engine::TypeRegistry::Create<AutoplayTask>(*type);
    engine::ReadMembers(*task, from, reader);
    return task;
}

// Tasks state their type beside their members. The list is an array or holds one as "$values".
struct TasksForm : engine::DataForm<AutoplayTasks> {
    static void Read(AutoplayTasks& target, const Value& from, DataReader& reader) {
        // Takes both [...] and {"$values": [...]}; an object without "$values" is refused.
        const Value* values = from.IsObject() ? from.Find(k_values) : &from;
        if (!values) reader.Fail("expected a list of tasks");
        target.clear();
        for (const Value& item : values->AsArray()) {
            // The size is the index of the item being read, since all earlier ones have been
            // pushed: 2 for the third task.
            DataReader::Place place(reader, target.size());
            target.push_back(ReadTask(item, reader));
        }
    }
    static Value Write(const AutoplayTasks& source, engine::FieldStyle style) {
        Value::Array items;
        for (const auto& task : source) {
            Value::Object members = engine::WriteMembers(*task, style).AsObject();
            // The type has to go in front of the members, because TypeRecord looks at the first
            // one alone. Appended at the end, it would make a saved file unreadable.
            members.insert(members.begin(), {std::string(k_type), engine::TypeRegistry::NameOf(*task)});
            items.push_back(std::move(members));
        }
        return items;
    }
};

AutoplayTestCase Parse(std::string_view text) {
    const Value value = engine::ParseJson(text);
    // A file without a type record passes as a test case, so handwritten files may leave it out.
    // One that states another type is refused.
    if (TypeRecord(value).value_or(std::string(k_testCaseType)) != k_testCaseType) throw engine::DataError("this is no test case");
    return foundation::Json::Deserialize<AutoplayTestCase>(value);
}

std::unique_ptr<AutoplayTestCase> Load(const std::string& path, const std::optional<std::string>& text) {
    std::unique_ptr<AutoplayTestCase> loaded;
    engine::Guarded("Test case " + path, [&] {
        // Thrown inside the guarded block, so that a missing file is dealt with just like a
        // malformed one. In both cases "loaded" is still null, as it is set after Parse has
        // succeeded.
        if (!text) throw engine::Error("there is no such file");
        loaded = std::make_unique<AutoplayTestCase>(Parse(*text));
    });
    return loaded;
}

}  // namespace

void AutoplayTestCase::Describe(engine::Fields& f) {
    f("runWhenBuilding", runWhenBuilding)("runWhenScheduled", runWhenScheduled)("runInMergeRequest", runInMergeRequest);
    f("tasks", tasks, engine::TypeOf<decltype(tasks), TasksForm>());
}

AutoplayTestCase AutoplaySerialisation::DeserializeTextToTestcase(std::string_view text) {
    try {
        return Parse(text);
    } catch (const engine::Error& error) {
        engine::WriteLog(engine::LogLevel::Error, error.what());
        // The caller gets the same text again, but as a LoggedError, since the line above has
        // already put it in the log.
        throw engine::LoggedError(error.what());
    }
}

std::unique_ptr<AutoplayTestCase> AutoplaySerialisation::LoadTestCaseFromResources(const engine::Assets& assets, const std::string& path) {
    return Load(path, assets.ReadText(path));
}

std::unique_ptr<AutoplayTestCase> AutoplaySerialisation::LoadTestCaseFromFile(const std::string& path) {
    return Load(path, engine::ReadFile(path));
}

std::optional<AutoplayTasks> AutoplaySerialisation::LoadTasksFromFile(const std::string& path) {
    const auto testCase = LoadTestCaseFromFile(path);
    // The tasks are moved out, as the test case itself ends with this function. A good file
    // without tasks gives an empty list, which is not the same as no list.
    return testCase ? std::optional(std::move(testCase->tasks)) : std::nullopt;
}

bool AutoplaySerialisation::IsTaskListFile(const std::string& path) {
    try {
        // Calls Parse and not Load, which would report a bad file. All tasks in the file are
        // created for this test and dropped again, and a proper test case with an empty list gives
        // false too.
        return !Parse(engine::ReadFile(path).value_or("")).tasks.empty();
    } catch (const engine::Error&) {
        return false;
    }
}

bool AutoplaySerialisation::TrySaveTestCaseToFile(const std::string& path, const AutoplayTestCase& testCase) {
    return engine::Guarded("Test case " + path, [&] { engine::WriteFile(path, foundation::Json::Serialize(testCase, true)); });
}

// Goes by the class name and not by "$type": for {"1": "ClearClipboardTask"} it looks for a
// registered task whose simple name fits and creates that by its full name. No members are read,
// so the tasks keep their defaults; a DelayTask from here would wait 0 seconds.
engine::OrderedMap<int, std::unique_ptr<AutoplayTask>> AutoPlayTaskConverter::ReadJson(const Value& from) {
    engine::OrderedMap<int, std::unique_ptr<AutoplayTask>> tasks;
    const auto types = engine::TypeRegistry::AllOf<AutoplayTask>();
    for (const auto& [name, value] : from.AsObject()) {
        const std::string& task = value.AsText();
        const auto type = std::ranges::find_if(types, [&](const auto* entry) { return engine::SimpleTypeName(*entry->type) == task; });
        const std::optional<int> number = engine::ParseInt(name);
        // A key that is no number stops the whole reading, even if its class is unknown as well.
        // An unknown class under a good number merely costs that one entry.
        if (!number) throw engine::DataError(name + " is no number");
        if (type == types.end()) {
            engine::WriteLog(engine::LogLevel::Error, "Invalid IAutoplayTask: " + task);
        } else {
            tasks.Set(*number, engine::TypeRegistry::Create<AutoplayTask>((*type)->fullName));
        }
    }
    return tasks;
}

}  // namespace qa
