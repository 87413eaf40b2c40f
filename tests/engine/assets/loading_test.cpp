/*
 * Checks how JSON becomes objects, components and plain records, and how copies and errors behave.
 * Small components and records describe their fields, the tests write templates or spawn them from
 * text, and the results are read back from the live objects. The registrations matter because the
 * data refers to these types by name.
 */
#include "engine/assets/serial.h"
#include "support/engine_test.h"

using testing::HasSubstr;

namespace {

enum class Mood { Calm, Angry };

struct Loot : Described {
    void Describe(Fields& fields) override { fields.Optional("amount", amount); }
    int amount = 1;
};
// Adds nothing to its base, so it shows whether loading, copying and saving keep the real type
// behind a pointer to Loot.
struct GoldLoot : Loot {};

class Lever : public Component {
public:
    void Describe(Fields& fields) override {
        fields.Optional("label", label);
        fields.Optional("mood", mood);
        fields.Optional("colour", colour);
        fields.Optional("other", other);
        fields.Optional("loot", loot);
        fields.Optional("onPull", OnPull);
        // Makes the method callable from data, as in "B:Lever.SetMood(Angry)", with its argument
        // read from text.
        fields.Operation("SetMood", this, &Lever::SetMood);
    }
    void SetMood(Mood value) { mood = value; }

    std::string label;
    Mood mood = Mood::Calm;
    Color colour;
    Ref<Lever> other;
    std::vector<std::shared_ptr<Loot>> loot;
    AuthoredEvent OnPull;
};

class Hinge : public Component {
    // The one required field here, for the case that leaves it out.
    void Describe(Fields& fields) override { fields.Required("door", m_door); }
    Ref<Object> m_door;
};

struct Diary {
    void Describe(Fields& fields) {
        fields.Optional("day", day);
        fields.Optional("luck", luck);
        fields.Optional("loot", loot);
    }
    DateTime day;
    float luck = 0.5f;
    std::map<Mood, std::shared_ptr<Loot>> loot;
};

using LoadingTest = EngineTest;

} // namespace

REGISTER_COMPONENT(Lever);
REGISTER_COMPONENT(Hinge);
REGISTER_TYPE(GoldLoot);

TEST_F(LoadingTest, TemplatesTakeParametersOverridesAndRepeats) {
    WriteAsset("templates/post.json", R"({"params": {"id": "none", "colour": null, "capped": true},
        "Lever": {"label": "post ${id}", "colour": "$colour"},
        "children": [{"name": "Cap", "if": "$capped", "scale": 2}]})");
    // In a repeat, i counts from 0 and n from 1. Post2 therefore has i = 1, which gives the label
    // "post 1", x = 1.5 and a false "capped", so its Cap is left out.
    const auto fence = Spawn(R"({"children": [
        {"repeat": 2, "name": "Post${n}", "template": "post", "position": ["=$i * 1.5", 0, 0],
         "with": {"id": "$i", "capped": "=$i == 0"}},
        {"name": "End", "template": "post", "with": {"colour": "go@0.5"}, "overrides": {"Cap": {"scale": 3}}}]})");

    EXPECT_EQ(fence->Find("Post2")->GetComponent<Lever>()->label, "post 1");
    EXPECT_EQ(fence->Find("Post2")->Position(), Vec3(1.5f, 0, 0));
    EXPECT_TRUE(fence->Find("Post1/Cap"));
    EXPECT_FALSE(fence->Find("Post2/Cap"));
    EXPECT_EQ(fence->Find("End/Cap")->LocalScale(), Vec3(3));
    // The part after the @ is the opacity: 0.5 becomes 80 in hex.
    EXPECT_EQ(fence->Find("End")->GetComponent<Lever>()->colour.ToHex(), "#5ad64f80");
}

TEST_F(LoadingTest, AVariantIsAlsoOneOfTheFilesBuiltOnIt) {
    WriteAsset("templates/flag.json", R"({"params": {"label": "plain", "colour": "go"},
        "variants": {"gold": {"colour": "#ffcc00"}}, "Lever": {"label": "$label", "colour": "$colour"}})");
    // Sets its own colour, which the inherited gold variant must still override, while its own
    // label stays.
    WriteAsset("templates/tall_flag.json", R"({"template": "flag", "with": {"label": "tall", "colour": "#0000ff"}})");
    const auto flag = [](std::string_view name) { return Assets::Template(name)->GetComponent<Lever>(); };
    EXPECT_EQ(flag("flag_gold")->label, "plain");
    EXPECT_EQ(flag("tall_flag_gold")->label, "tall");
    for (const char* golden : {"flag_gold", "tall_flag_gold"})
        EXPECT_EQ(flag(golden)->colour.ToHex(), flag("flag_gold")->colour.ToHex());
    // Without this, a variant that changed nothing could pass the comparison above.
    EXPECT_NE(flag("tall_flag")->colour, flag("tall_flag_gold")->colour);
    EXPECT_THROW(Assets::Template("tall_flag_silver"), AssetError);

    // The first variant sets a parameter its template does not have, and the second is a number
    // instead of an object.
    WriteAsset("templates/pole.json", R"({"variants": {"gold": {"colour": 1}}})");
    WriteAsset("templates/post.json", R"({"variants": {"gold": 1}})");
    EXPECT_THAT(Assets::CheckAll(), testing::AllOf(testing::Contains(HasSubstr("there is no parameter \"colour\"")),
                                                   testing::Contains(testing::StartsWith("templates/post.json: "))));
}

TEST_F(LoadingTest, ACopyRemapsWhatIsInsideItAndKeepsWhatIsOutside) {
    // B lies inside A and gets copied with it, while Far is outside and stays shared by both.
    const auto room = Spawn(R"json({"children": [{"name": "Far", "Lever": {}},
        {"name": "A", "Lever": {"other": "B", "onPull": "B:Lever.SetMood(Angry)", "loot": [{"$type": "GoldLoot"}]},
         "children": [{"name": "B", "Lever": {"other": "#Far"}}]}]})json");
    const auto original = room->Find("A")->GetComponent<Lever>();
    // Listeners added in code would run on the copy's event below if they were copied along with
    // the authored one.
    original->OnPull.Add([] { FAIL() << "listeners are not copied"; });

    const auto copy = Instantiate(original);
    // Has to come before the mood checks: the copied event must reach the copy's own B and leave
    // the original calm.
    copy->OnPull();
    EXPECT_EQ(copy->other->Owner().Parent(), &copy->Owner());
    EXPECT_EQ(copy->other->other, original->other->other);
    EXPECT_EQ(copy->other->mood, Mood::Angry);
    EXPECT_EQ(original->other->mood, Mood::Calm);
    // The loot is duplicated, not shared, so changing one lever's loot can't affect the other's.
    EXPECT_NE(copy->loot.at(0), original->loot.at(0));
    EXPECT_TRUE(dynamic_cast<GoldLoot*>(copy->loot[0].get()));
}

TEST_F(LoadingTest, BrokenDataNamesTheFileAndTheObject) {
    const std::pair<std::string, std::string> cases[] = {
        {R"("Lever": {"lable": ""})", "unknown field \"lable\""},
        {R"("Lever": {"mood": "Sad"})", "Lever.mood: not a value of Mood"},
        {R"("Lever": {"colour": "puce"})", "no colour"},
        {R"("Lever": {"other": "../Nowhere"})", "no object at"},
        {R"("Lever": {"other": "@nothing"})", "no such asset"},
        {R"("Lever": {"onPull": "Lever.Snap"})", "no operation Snap"},
        {R"("Lever": {"loot": [{"$type": "Lever"}]})", "Lever.loot[0]"},
        {R"("Hinge": {})", "\"door\" is required"},
        {R"("Leaver": {})", "no such component"},
        {R"("positon": [0, 0, 0])", "no such property"},
    };
    for (const auto& [entry, problem] : cases) {
        // The message must give the file, the path of the object and the problem, so that an
        // author can find the mistake.
        EXPECT_THAT([&] { Spawn(R"({"name": "Base", "children": [{"name": "Gate", )" + entry + "}]}"); },
                    testing::ThrowsMessage<AssetError>(
                        AllOf(HasSubstr("templates/spawned"), HasSubstr("Base/Gate"), HasSubstr(problem))));
    }
    // A repeated key is refused, where many JSON parsers would quietly keep one of the two.
    EXPECT_THROW(Spawn(R"({"scale": 1, "scale": 2})"), AssetError);
    WriteAsset("templates/loop.json", R"({"template": "loop"})");
    // A template built on itself has to end in an error, not in endless recursion.
    EXPECT_THROW(Assets::Template("loop"), AssetError);
}

TEST_F(LoadingTest, RecordsSurviveSavingAndTolerateOtherVersions) {
    // A fraction of a second and 0.1, which has no exact binary form, would both show any loss in
    // the written text.
    const Diary saved{
        DateTime::FromParts(2026, 3, 2, 9).AddSeconds(0.25), 0.1f, {{Mood::Angry, std::make_shared<GoldLoot>()}}};
    Diary loaded;
    Serial::FromJson(Serial::ToJson(saved), loaded);
    EXPECT_EQ(loaded.day, saved.day);
    EXPECT_EQ(loaded.luck, 0.1f);
    EXPECT_TRUE(dynamic_cast<GoldLoot*>(loaded.loot.at(Mood::Angry).get()));

    Diary other;
    // Unknown fields are ignored here, unlike in component data, and absent ones keep their
    // defaults.
    Serial::FromJson(R"({"weather": 3})", other);
    EXPECT_EQ(other.luck, 0.5f);
    EXPECT_THROW(Serial::FromJson(R"({"luck": "lots"})", other), AssetError);
    // Nesting this deep must be refused before it exhausts the stack.
    EXPECT_THROW(Serial::FromJson(std::string(100'000, '['), other), AssetError);
}
