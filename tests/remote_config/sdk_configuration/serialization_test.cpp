/*
 * Checks that JSON read over a live object changes just the members it can use, and that the
 * object writes back as expected. Sample holds one member for each kind of value under test, and
 * its Describe names them for reading and writing alike. Read parses a text over a fresh Sample;
 * the tests then write the sample out and compare the dumped text. Registration runs before the
 * tests, because type names in the JSON are resolved through it. The last test covers token
 * equality, on which no object depends.
 */
#include "engine/math/curve.h"
#include "remote_config/sdk_configuration/serialization/config_serializer.h"
#include "remote_config/sdk_configuration/serialization/value_types.h"

#include <gmock/gmock.h>
#include <gtest/gtest.h>

namespace Dasko::Sdk::Configuration {
namespace {

enum class Edge { Top, Bottom };

struct Shape {
    int Size = 1;
    virtual ~Shape() = default;
    virtual void Describe(ConfigFields& fields) { fields.Add("Size", Size); }
};
struct Circle : Shape {};
// Registered but unrelated to Shape. Its counter shows whether a refused type name was constructed
// before it was refused.
struct Bomb {
    static inline int s_made = 0;
    Bomb() { ++s_made; }
};

// Initialising this constant performs the registration, so the names exist before a test runs. The
// attribute gives Circle a second name, which the "Old.Disc" row relies on.
const bool kRegistered = ReflectionUtility::Register<Circle, Shape>({FormerlyKnownAsAttribute{"Old.Disc"}}) &&
                         ReflectionUtility::Register<Bomb>();

struct Limits {
    int Low = 1;
    int High = 9;
    void Describe(ConfigFields& fields) {
        fields.Add("Low", Low);
        fields.Add("High", High);
    }
};

struct Sample {
    int Count = 7;
    std::string Name = "kept";
    Edge Side = Edge::Top;
    Limits Range;
    std::vector<int> List{1, 2};
    ConfigArray<int> Array{1, 2};
    std::map<std::string, int> Map{{"a", 1}};
    Curve Ramp;
    std::shared_ptr<Shape> Figure;
    const ClassInfo* Class = nullptr;
    Vec3 Point{5, 6, 7};
    Color Tint = Color::White();
    Color32 Bytes;
    Rect Area{{1, 2}, {4, 6}};
    std::optional<RectOffset> Margin = RectOffset{1, 2, 3, 4};

    void Describe(ConfigFields& fields) {
        fields.Add("Count", Count);
        fields.Add("Name", Name);
        fields.Add("Side", Side);
        fields.Add("Range", Range);
        fields.Add("List", List);
        fields.Add("Array", Array);
        fields.Add("Map", Map);
        fields.Add("Ramp", Ramp);
        fields.Add("Figure", Figure);
        fields.Add("Class", Class);
        fields.Add("Point", Point);
        fields.Add("Tint", Tint);
        fields.Add("Bytes", Bytes);
        fields.Add("Area", Area);
        fields.Add("Margin", Margin);
    }
};

Sample Read(std::string_view json) {
    Sample sample;
    ConfigSerializer::Read(JsonToken::Parse(json), sample);
    return sample;
}

TEST(SdkSerialization, AMemberIsReadOverItsDefault) {
    // A value that cannot be used leaves the default: 3000000000 does not fit an int, so Count
    // stays 7. List appends to its 1 and 2, while Array and Map replace their contents. One bad
    // component rejects a whole Point, yet a null one just keeps its own 7. Bytes wraps, 300 - 256
    // = 44 = 2C, whereas Tint clamps -3 to 00. Area is built from two corners, so its width is 4 -
    // 1 = 3.
    const struct {
        const char* member;
        const char* given;
        const char* expected;
    } cases[] = {
        {"Count", R"("12")", "12"},
        {"Count", R"("abc")", "7"},
        {"Count", "3000000000", "7"},
        {"Count", "null", "7"},
        {"Side", R"("bottom")", R"("Bottom")"},
        {"Side", "1", R"("Bottom")"},
        {"Side", R"("Sideways")", R"("Top")"},
        {"Range", R"({"High": 5, "Other": 0})", R"({"Low":1,"High":5})"},
        {"List", R"([3, "x", 4])", "[1,2,3,4]"},
        {"Array", "[3]", "[3]"},
        {"Map", R"({"b": 2})", R"({"b":2})"},
        {"Map", "5", R"({"a":1})"},
        {"Class", R"("Old.Disc")", R"("Dasko.Sdk.Configuration.Circle")"},
        {"Class", R"("Nobody")", "null"},
        {"Point", R"({"y": 2, "q": {"deep": 1}, "x": 0.1, "z": null})", R"({"x":0.1,"y":2.0,"z":7.0})"},
        {"Point", R"({"x": 1, "y": "wide"})", R"({"x":5.0,"y":6.0,"z":7.0})"},
        {"Point", "3", R"({"x":5.0,"y":6.0,"z":7.0})"},
        {"Tint", R"("#ff000080")", R"("#FF000080")"},
        {"Tint", R"({"g": 0.5, "b": -3})", R"("#FF8000FF")"},
        {"Tint", R"("mauvish")", R"("#FFFFFFFF")"},
        {"Bytes", R"({"r": 300})", R"("#2C000000")"},
        {"Area", R"({"x": 0, "h": 1})", R"({"x":0.0,"y":2.0,"w":3.0,"h":1.0})"},
        {"Margin", R"({"top": 9})", R"({"top":9,"bottom":4,"right":2,"left":1})"},
        {"Margin", "null", "null"},
    };
    for (const auto& c : cases) {
        Sample sample = Read(fmt::format(R"({{"{}": {}, "name": "after"}})", c.member, c.given));
        // The comparison is on dumped text, so member order and number form matter: a float 2 must
        // appear as 2.0.
        EXPECT_EQ(ConfigSerializer::Write(sample)[c.member].Dump(), c.expected) << c.member << " " << c.given;
        EXPECT_EQ(sample.Name, "after") << "The member after " << c.given << ", named in another case, was lost";
    }
}

TEST(SdkSerialization, EngineTypesAreNotData) {
    Sample sample = Read(R"({"Ramp": 3})");
    EXPECT_EQ(ConfigSerializer::Write(sample).Members().Find("Ramp"), nullptr);
}

TEST(SdkSerialization, TypeNameSelectsOnlyARegisteredSubclass) {
    Sample sample = Read(R"({"Figure": {"$type": "Dasko.Sdk.Configuration.Circle", "Size": 4}})");
    EXPECT_EQ(ConfigSerializer::Write(sample)["Figure"].Dump(),
              R"({"$type":"Dasko.Sdk.Configuration.Circle","Size":4})");
    // Without a type name a figure is still made, and none is written back.
    sample = Read(R"({"Figure": {"Size": 2}})");
    EXPECT_EQ(ConfigSerializer::Write(sample)["Figure"].Dump(), R"({"Size":2})");

    EXPECT_EQ(Read(R"({"Figure": {"$type": "Dasko.Sdk.Configuration.Bomb"}})").Figure, nullptr);
    EXPECT_EQ(Read(R"({"Figure": {"$type": "Nobody"}})").Figure, nullptr);
    EXPECT_EQ(Bomb::s_made, 0);
}

TEST(SdkSerialization, TokensAreEqualByKindAndValueInAnyMemberOrder) {
    EXPECT_EQ(JsonToken::Parse(R"({"a": 1, "b": [1, {"c": 2, "d": 3}]})"),
              JsonToken::Parse(R"({"b": [1, {"d": 3, "c": 2}], "a": 1})"));
    EXPECT_EQ(JsonToken::Parse("5"), JsonToken(5));
    // An integer and a float are different kinds, even with the same value.
    EXPECT_NE(JsonToken::Parse("[1]"), JsonToken::Parse("[1.0]"));
    EXPECT_NE(JsonToken::Parse("[1, 2]"), JsonToken::Parse("[2, 1]"));
    EXPECT_NE(JsonToken::Parse(R"({"a": null})"), JsonToken::Parse(R"({"b": null})"));
}

} // namespace
} // namespace Dasko::Sdk::Configuration
