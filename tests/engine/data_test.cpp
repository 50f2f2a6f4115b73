/*
 * Checks how objects are read from JSON, written back, copied and found by type name. Toy lists
 * its members once in Describe, and reading, writing, copying, remapping references and running
 * operations go through that list. A plain DataReader throws a DataError that names the place,
 * while a subclass may override OnProblem and go on. The Registered constants enter Effect and Toy
 * in the type registry before the tests run, so that data can name the type of an owned object.
 */
#include <gtest/gtest.h>

#include "engine/base/colour.h"
#include "engine/base/date_time.h"
#include "engine/data/members.h"
#include "engine/data/type_registry.h"

namespace engine {
namespace {

enum class Outline { Round, Square = 4 };

struct Size {
    int width = 1;
    float scale = 0.1f;
    void Describe(Fields& f) { f("Width", width)("Scale", scale); }
};

class Effect : public Described {
public:
    int strength = 0;
    void Describe(Fields& f) override { f("Strength", strength); }
};
const Registered<Effect> s_effect;

class Toy : public Described, public Living {
public:
    void Describe(Fields& f) override {
        // Shape is written as "Square" rather than 4, and an empty Note is left out of the text,
        // whereas an empty Friend is written as null.
        f("Shape", shape, FieldStyle::ByName)("Size", size)("Names", names)("Sizes", sizes)("Note", note, FieldStyle::OmitNull);
        f("Colour", colour)("Effect", effect)("Friend", buddy)("Play", &Toy::Play)("Count", &Toy::Count);
    }
    void Play() { played = "played"; }
    void Count(int by) { size.width += by; }

    Outline shape = Outline::Round;
    Size size;
    List<std::string> names{"old"};
    OrderedMap<std::string, Size> sizes;
    std::optional<std::string> note;
    Colour colour;
    std::unique_ptr<Effect> effect;
    Ref<Toy> buddy;
    std::string played;
};
const Registered<Toy> s_toy;

// Comparing with this text also pins the format: members stand in the order of Describe, "z" stays
// before "a" as it was read, and the float nearest to 0.1 is written as plain 0.1.
constexpr const char* k_toy =
    R"({"Shape":"Square","Size":{"Width":3,"Scale":0.1},"Names":["a","b"],"Sizes":{"z":{"Width":1,"Scale":2.0},)"
    R"("a":{"Width":2,"Scale":0.1}},"Colour":"#FF800080","Effect":{"Type":"engine::(anonymous namespace)::Effect",)"
    R"("Data":{"Strength":5}},"Friend":null})";

TEST(Members, ReadWriteAndCopyThroughOneDescription) {
    Toy toy;
    DataReader reader;
    ReadMembers(toy, ParseJson(k_toy), reader);
    EXPECT_EQ(WriteJson(WriteMembers(toy)), k_toy);

    Toy copy;
    CopyMembers(copy, toy);
    EXPECT_NE(copy.effect.get(), toy.effect.get());
    EXPECT_EQ(WriteJson(WriteMembers(copy)), k_toy);
}

TEST(Members, CanBeReadAgainThoughANumberWasBeyondAllBounds) {
    Toy toy;
    DataReader reader;
    // A float goes down to about -3.4e38 and JSON can't write infinity, so a value out of range
    // has to become a finite number to survive the way through text.
    ReadMembers(toy, ParseJson(R"({"Size": {"Scale": -1e300}})"), reader);
    const Value written = WriteMembers(toy);
    ReadMembers(toy, ParseJson(WriteJson(written)), reader);
    EXPECT_EQ(WriteMembers(toy), written);
    EXPECT_LT(toy.size.scale, -1e30f);
}

TEST(Members, MissingOnesKeepTheirValue) {
    Toy toy;
    DataReader reader;
    ReadMembers(toy, ParseJson(R"({"Size":{"Width":9},"Unknown":1, "Shape":4 /* by number */})"), reader);
    EXPECT_EQ(toy.size.width, 9);
    EXPECT_FLOAT_EQ(toy.size.scale, 0.1f);
    EXPECT_EQ(toy.names.size(), 1u);
    EXPECT_EQ(toy.shape, Outline::Square);
}

struct Tag {
    std::string name;
    void Describe(Fields& f) { f("Name", name, FieldStyle::Required); }
};

// A list leaves out records that lack a required member, so the code that uses the list can rely on these members.
TEST(Members, AListLeavesOutARecordWithoutARequiredOne) {
    class Gatherer : public DataReader {
    public:
        std::vector<std::string> problems;
        // Returning instead of throwing lets the reading go on: records 0 and 1 are reported and
        // dropped, record 2 is kept.
        void OnProblem(const DataError& error) override { problems.emplace_back(error.what()); }
    } reader;
    List<Tag> tags;
    DataForm<List<Tag>>::Read(tags, ParseJson(R"([{"Name": 5}, {"Nmae": "a"}, {"Name": "b"}])"), reader);
    ASSERT_EQ(tags.size(), 1u);
    EXPECT_EQ(tags.front().name, "b");
    EXPECT_EQ(reader.problems,
              (std::vector<std::string>{"[0].Name: expected a text, found a whole number", "[1].Name: this required member is missing"}));
}

TEST(Members, ErrorsNameThePlace) {
    // Toy is registered but is no Effect, so it is refused like an unknown name. The last text is
    // broken JSON, so its error gives a line and column instead of a member.
    const struct {
        const char* text;
        const char* place;
    } k_cases[] = {{R"({"Sizes":{"a":{"Width":"wide"}}})", "Sizes.a.Width: expected a whole number, found a text"},
                   {R"({"Names":["a",5]})", "Names[1]: expected a text"},
                   {R"({"Shape":"Oval"})", "Shape: there is no \"Oval\""},
                   {R"({"Size":{"Width":5000000000}})", "Size.Width: the number is too large"},
                   {R"({"Effect":{"Type":"Toy"}})", "Effect: there is no type \"Toy\" that fits"},
                   {R"({"Names":["a")", "line 1, column"}};
    for (const auto& [text, place] : k_cases) {
        Toy toy;
        DataReader reader;
        try {
            ReadMembers(toy, ParseJson(text), reader);
            ADD_FAILURE() << text;
        } catch (const DataError& error) {
            EXPECT_NE(std::string(error.what()).find(place), std::string::npos) << error.what();
        }
    }
}

TEST(Members, OperationsRunByName) {
    Toy toy;
    EXPECT_TRUE(RunOperation(toy, {.name = "Play"}));
    EXPECT_TRUE(RunOperation(toy, {.name = "Count", .integer = 4}));
    EXPECT_FALSE(RunOperation(toy, {.name = "Stop"}));
    EXPECT_EQ(toy.played, "played");
    // Width starts at 1 and Count adds 4.
    EXPECT_EQ(toy.size.width, 5);
}

TEST(Members, CopiedReferencesFollowTheirTree) {
    struct Swap : IObjectMap {
        Living* from;
        Living* to;
        // Map leaves objects other than from as they are. A toy that referred to itself so ends
        // with a copy that refers to itself, not to the original.
        Living* Map(Living* original) const override { return original == from ? to : original; }
    };
    Toy a, b, copy;
    a.buddy = a;
    CopyMembers(copy, a);
    Swap swap;
    swap.from = &a;
    swap.to = &copy;
    MapObjects(copy, swap);
    EXPECT_EQ(copy.buddy.Get(), &copy);
}

TEST(TypeRegistry, OnlyTypesThatFitAreChosenAndMade) {
    EXPECT_TRUE(TypeRegistry::Find("Toy")->Is<Living>());
    EXPECT_FALSE(TypeRegistry::Find("Effect")->Is<Living>());
    EXPECT_THROW(TypeRegistry::Create<Effect>("Toy"), Error);
}

}  // namespace
}  // namespace engine
