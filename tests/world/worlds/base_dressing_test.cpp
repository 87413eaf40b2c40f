
#include "core/levels/q_level_manager.h"
#include "support/level_test.h"

namespace {

class BaseDressing : public LevelTest {
protected:
    /// Which of its two children a fresh object with that component leaves showing.
    std::string Shown(std::string_view component) {
        const Ref<Object> object =
            Spawn(fmt::format(R"({{{}, "children": [{{"name": "A"}}, {{"name": "B"}}]}})", component));
        RunFrames(2);
        std::string names;
        for (const Ref<Object>& child : object->Children())
            names += child->IsActive() ? child->Name() : "";
        return names;
    }
};

TEST_F(BaseDressing, FollowsItsParametersAndIsDetailedOnlyForTheIntro) {
    for (const bool on : {false, true}) {
        Set(Parameters().EnableNewBaseContent, on);
        Set(Parameters().EnableNewProps, !on);
        EXPECT_EQ(Shown(R"("BaseContentPolytry": {"originalContent": "A", "polyTrialContent": "B"})"), on ? "B" : "A");
        EXPECT_EQ(Shown(R"("PropsPolytry": {"originalProps": "A", "polyTrialProps": "B"})"), on ? "A" : "B");
    }
    for (const auto& [level, cutIntro, shown] : {std::tuple{0, false, "A"}, {0, true, "B"}, {1, false, "B"}}) {
        Shortcuts::LevelManager().SetCurrentLevelIndex(level);
        Set(Parameters().CutIntroCinematic, cutIntro);
        EXPECT_EQ(Shown(R"("DecoMapSwapper": {"m_highPolyDecoMap": "A", "m_lowPolyDecoMap": "B"})"), shown);
    }
}

} // namespace
