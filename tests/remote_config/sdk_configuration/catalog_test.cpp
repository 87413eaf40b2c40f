/*
 * Checks how a JSON catalog and the patches of several sources become typed records, and how
 * readers learn of changes. Start builds a new service from a catalog text and two sources and
 * waits for its initialization; Update offers a merge patch through the first source and asks the
 * service to read again. The outcome is read from a Document record, either directly or through a
 * handle. The sources outlive each service, so their patches and priorities carry over when a test
 * calls Start again.
 */
#include <nlohmann/json.hpp>

#include "remote_config/sdk_configuration/config_service.h"
#include "remote_config/sdk_configuration/patching/polytrial_patch_source.h"
#include "remote_config/sdk_configuration/serialization/config_serializer.h"
#include "support/engine_test.h"

namespace Dasko::Sdk::Configuration {
namespace {

using testing::ElementsAre;
using testing::HasSubstr;
using testing::StartsWith;

// A keeps whatever JSON it is given, while X needs an int. A field that neither the catalog nor a
// patch supplies keeps its initializer, so X is 0 by default.
struct Document : ConfigRecord {
    static constexpr ConfigAttribute kConfig{.Id = "doc"};

    JsonToken A;
    int X = 0;

    void Describe(ConfigFields& fields) override {
        fields.Add("A", A);
        fields.Add("X", X);
    }
};

struct TextProvider : ICatalogProvider {
    std::string text;
    explicit TextProvider(std::string catalog) : text(std::move(catalog)) {}
    std::optional<std::string> GetCatalog() override { return text; }
};

struct Source : IPatchSource {
    int priority = 0;
    Patch patch;
    Task<> gate; ///< When set, a read waits for it.

    void Offer(std::string_view path, std::string_view json) {
        // A new Guid marks the patch as new, since a request with unchanged patches updates
        // nothing. The parsed path is dereferenced unchecked, so it must be well formed.
        patch = {Guid::New(),
                 {std::make_shared<MergePatchOperation>("doc", *PropertyPath::Parse(path), JsonToken::Parse(json))}};
    }

    int DefaultPatchPriority() const override { return priority; }
    Guid PatchGuid() const override { return patch.Guid; }
    void Initialize() override {}
    void Deinitialize() override {}
    Task<Patch> ReadPatchAsync() override {
        if (gate.IsValid())
            co_await gate;
        // The patch is copied after the wait, so a delayed read returns what the source holds when
        // it resumes.
        co_return patch;
    }
};
// The catalog lists sources by type name, so the second source needs a type of its own to be left
// out separately.
struct OtherSource : Source {};

// Under no base, so that documents can name it but Config does not discover it.
const bool kRegistered = ReflectionUtility::Register<Source>();

class SdkCatalog : public EngineTest {
protected:
    void Start(std::string catalog) {
        // The order counts: of two sources with equal priority the second one wins.
        service = std::make_shared<ConfigService>(std::make_shared<TextProvider>(std::move(catalog)),
                                                  PatchSources{first, second});
        service->Initialize().Result();
    }

    void Update(std::string_view path, std::string_view json) {
        first->Offer(path, json);
        service->RequestCatalogUpdate();
    }

    std::shared_ptr<Source> first = std::make_shared<Source>();
    std::shared_ptr<Source> second = std::make_shared<OtherSource>();
    std::shared_ptr<ConfigService> service;
};

TEST_F(SdkCatalog, PatchesMergeObjectsAndReplaceEverythingElse) {
    // Each case patches a document with B 1 and L [1,2]; notifies says whether a handle taken
    // before goes out of date. Writing 1 over 1 is no change, but 1.0 is. Listing all members in
    // another order is no change either, whereas naming just B notifies even though the result is
    // the same. Names are case-sensitive, so b is added next to B.
    const struct {
        const char* path;
        const char* value;
        const char* expected;
        bool notifies;
        const char* failure = nullptr;
    } cases[] = {
        {"A.B", "5", R"({"B":5,"L":[1,2]})", true},
        {"A.B", "1", R"({"B":1,"L":[1,2]})", false},
        {"A.B", "1.0", R"({"B":1.0,"L":[1,2]})", true},
        {"A", R"({"L": [1, 2], "B": 1})", R"({"B":1,"L":[1,2]})", false},
        {"A", R"({"B": 1})", R"({"B":1,"L":[1,2]})", true},
        {"A.L", "[3]", R"({"B":1,"L":[3]})", true},
        {"A.B", "null", R"({"B":null,"L":[1,2]})", true},
        {R"(A["a.b"].C)", "2", R"({"B":1,"L":[1,2],"a.b":{"C":2}})", true},
        {"", R"({"A": {"b": 0}})", R"({"B":1,"L":[1,2],"b":0})", true},
        {"", "4", R"({"B":1,"L":[1,2]})", false, "'MergePatchOperation'\nConfig Id: doc\nSource: Source\n"},
        {"A.L[0]", "4", R"({"B":1,"L":[1,2]})", false,
         "not supported.\nRethrow as logic_error: Failed to apply merge operation.\nConfigId: 'doc'\nPath: 'A.L[0]'"},
    };
    for (const auto& c : cases) {
        SCOPED_TRACE(fmt::format("{} = {}", c.path, c.value));
        // The source lives through the whole loop, so without this the patch of the previous case
        // would be applied again by Start.
        first->patch = {};
        Start(R"({"doc": {"A": {"B": 1, "L": [1, 2]}}})");
        const auto handle = service->GetHandle<Document>();
        Update(c.path, c.value);
        EXPECT_EQ(service->GetConfig<Document>()->A.Dump(), c.expected);
        EXPECT_EQ(handle->IsUpToDate(), !c.notifies);
        if (c.failure)
            EXPECT_THAT(TakeErrors(), ElementsAre(HasSubstr(c.failure)));
    }
}

TEST_F(SdkCatalog, TheSettingsOfAMergeDecideWhatTheTargetKeeps) {
    // The first row holds the settings that patches use: the array is replaced, the null is
    // written, and X is added beside x. Each other row sets one field: arrays are joined to [1,2],
    // the null is skipped so N stays 1, or X is written into x.
    const std::pair<JsonMergeSettings, const char*> cases[] = {
        {MergePatchOperation::MergeSettings, R"({"L":[2],"N":null,"x":1,"X":2})"},
        {{.ReplaceArrays = false}, R"({"L":[1,2],"N":null,"x":1,"X":2})"},
        {{.MergeNulls = false}, R"({"L":[2],"N":1,"x":1,"X":2})"},
        {{.IgnoreNameCase = true}, R"({"L":[2],"N":null,"x":2})"},
    };
    for (const auto& [settings, expected] : cases) {
        JsonTree target = JsonToken::Parse(R"({"L": [1], "N": 1, "x": 1})").Tree();
        const JsonToken patch = JsonToken::Parse(R"({"L": [2], "N": null, "X": 2})");
        EXPECT_TRUE(JsonMerger::Merge(&target, patch.Tree(), settings));
        EXPECT_EQ(JsonToken::CopyOf(target).Dump(), expected);
    }
}

TEST_F(SdkCatalog, MalformedPathsAreRefused) {
    // Refused are missing names, unmatched brackets or quotes, indexes that are negative or no
    // number, and a name that follows an index without a dot.
    for (const char* text : {"A.", ".A", "A..B", "A[", "A[-1]", "A[x]", "A[\"b]", "A]", "A[0]B"})
        EXPECT_FALSE(PropertyPath::Parse(text)) << text;
    EXPECT_TRUE(PropertyPath::Parse("  ")->IsEmpty());
    // Spaces around names and the dot before a bracket are dropped. A name that contains a dot
    // stays quoted, as it would otherwise read as two names.
    EXPECT_EQ(PropertyPath::Parse(R"( A. B.[2]["c.d"])")->ToString(), R"(A.B[2]["c.d"])");
}

TEST_F(SdkCatalog, TheStrongerSourceWinsAndTheCatalogCanRankThem) {
    first->Offer("X", "1");
    second->Offer("X", "2");
    Start("");
    EXPECT_EQ(service->GetConfig<Document>()->X, 2) << "Of equals, the later one";

    // Priority is compared before order, so 10 against 0 lets the first source win.
    first->priority = 10;
    Start("");
    EXPECT_EQ(service->GetConfig<Document>()->X, 1);

    // By priority the second source would now win with 20 against 10, but the catalog lists just
    // the type of the first, and that outweighs it.
    second->priority = 20;
    Start(R"({"sdk-config-patching": {"UseAllPatchSources": false,
                                      "IncludedPatchSources": ["Dasko.Sdk.Configuration.Source"]}})");
    EXPECT_EQ(service->GetConfig<Document>()->X, 1) << "A listed source beats one that is left out";
}

TEST_F(SdkCatalog, AReaderKeepsItsRecordUntilItSwitches) {
    Start(R"({"doc": {"X": 1}})");
    std::vector<std::string> calls;
    const auto older = service->GetHandle<Document>();
    const auto newer = service->GetHandle<Document>();
    ConfigHandlePtr<Document> takenMeanwhile;
    older->UpdateAvailable.Add([&] { calls.push_back("older"); });
    newer->UpdateAvailable.Add([&] {
        calls.push_back("newer");
        // A handle taken in the middle of the notifications must already give the new record.
        takenMeanwhile = service->GetHandle<Document>();
        // The younger handle is called first, so the older one is still waiting when this is
        // thrown and must be called all the same.
        throw std::runtime_error("careless listener");
    });
    // Nothing holds this handle beyond the statement, so its listener must be gone before the
    // update.
    service->GetHandle<Document>()->UpdateAvailable.Add([&] { calls.push_back("dropped"); });

    Update("X", "2");
    EXPECT_THAT(calls, ElementsAre("newer", "older"));
    EXPECT_TRUE(takenMeanwhile->IsUpToDate());
    EXPECT_EQ(takenMeanwhile->Config()->X, 2);
    Update("A", "3");
    EXPECT_THAT(TakeErrors(), testing::Each(HasSubstr("careless listener")));

    // Two updates have passed and the handle still gives X 1. UpdateConfig then goes straight to
    // the latest record, with X 2 and A 3.
    EXPECT_EQ(older->Config()->X, 1);
    older->UpdateConfig();
    EXPECT_EQ(older->Config()->X, 2) << "What an earlier patch set stays";
    EXPECT_EQ(older->Config()->A, 3);
}

TEST_F(SdkCatalog, UpdatesRunOnlyForNewPatchesAndOneAtATime) {
    Start("{}");
    int updates = 0;
    service->CatalogUpdated.Add([&] { ++updates; });
    service->RequestCatalogUpdate();
    EXPECT_EQ(updates, 0);

    const TaskSource<> slowRead;
    // Holds back the read, so the update for X 1 is still running when the one for X 2 is
    // requested. The single error below shows that the second request did not start a failing read
    // of its own.
    second->gate = slowRead.GetTask();
    Update("X", "1");
    Update("X", "2");
    slowRead.SetException(std::make_exception_ptr(std::runtime_error("unreadable")));
    RunFrames(2);
    EXPECT_THAT(TakeErrors(), ElementsAre(StartsWith("Error updating catalog: ")));

    // A task without a source is not valid, so reads no longer wait. The count of 1 shows that the
    // failed update raised no event.
    second->gate = {};
    service->RequestCatalogUpdate();
    EXPECT_EQ(updates, 1) << "A failed update must not block the next";
    EXPECT_EQ(service->GetConfig<Document>()->X, 2);
}

TEST_F(SdkCatalog, WhatIsNotADocumentGivesTheDefaults) {
    // A number has no members to patch, so applying X fails and the record falls back to its
    // defaults.
    Start(R"({"doc": 5})");
    Update("X", "1");
    EXPECT_THAT(TakeErrors(), ElementsAre(StartsWith("Failed to apply patch operation")));
    EXPECT_EQ(service->GetConfig<Document>()->X, 0);

    // The first source still holds X 1 from above. One catalog is cut off and the other is an
    // array; both are reported, after which the patch is applied as if there were no document.
    for (const char* broken : {"{\"doc\": ", "[]"}) {
        Start(broken);
        EXPECT_THAT(TakeErrors(), ElementsAre(HasSubstr("catalog")));
        EXPECT_EQ(service->GetConfig<Document>()->X, 1) << "Patches still apply";
    }
}

TEST_F(SdkCatalog, TheFacadeWorksFromInitializationUntilQuit) {
    WriteAsset("streaming/Dasko/Configuration/Catalog.json", R"({"doc": {"X": 4}})");
    EXPECT_THROW(Config::GetHandle<Document>(), ConfigNotInitializedException);
    Config::Initialize().Result();
    const auto started = Config::Service();
    Config::Initialize().Result();
    // The second Initialize keeps the running service instead of replacing it.
    EXPECT_EQ(Config::Service(), started);
    EXPECT_EQ(Config::GetHandle<Document>()->Config()->X, 4);

    Engine::Get().Quit();
    EXPECT_FALSE(Config::IsInitialized());
    // The pointer keeps the service object alive after Quit, but it gives out no more handles.
    EXPECT_THROW(started->GetHandle<Document>(), std::logic_error);
}

TEST_F(SdkCatalog, BindingsAreSortedOutsideInAndDuplicatesDropped) {
    // twin has the same target as outer and comes later, so it is dropped; the path of broken does
    // not parse. elsewhere shares its path with inner but belongs to another document, so the two
    // do not clash. With A ahead of A.B, a value for the whole of A cannot overwrite the finer one
    // when they are applied in this order.
    const VireoConfiguration::BindingsRegistry registry({{"inner", "doc", "A.B"},
                                                         {"outer", "doc", "A"},
                                                         {"twin", "doc", "A"},
                                                         {"elsewhere", "other", "A.B"},
                                                         {"broken", "doc", "A["},
                                                         {"", "doc", "X"}});
    std::vector<std::string> names;
    for (const auto& binding : registry.SortedBindings())
        names.push_back(binding.PolytrialVariableName);
    EXPECT_THAT(names, ElementsAre("outer", "inner", "elsewhere"));
    // An overlap is reported but both bindings stay, unlike a duplicate. The unparsable path gives
    // no warning here.
    EXPECT_THAT(TakeWarnings(),
                ElementsAre(HasSubstr("'twin' and 'outer' are bound to the same config property 'doc.A'"),
                            HasSubstr("'outer' and 'inner' modify overlapping")));
}

} // namespace
} // namespace Dasko::Sdk::Configuration
