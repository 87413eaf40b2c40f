#include "core/shortcuts.h"

#include "support/engine_test.h"

using testing::ElementsAre;

namespace {

struct Foreman : Referable {};

using ShortcutsTest = EngineTest;

TEST_F(ShortcutsTest, TheLastRegistrationWinsAndLapsesWithItsObject) {
    Foreman first;
    Shortcuts::InitSingleton(&first);
    {
        Foreman second;
        QuillLibCoreShortcuts::InitSingleton(&second);
        EXPECT_EQ(Shortcuts::Get<Foreman>(), &second);
        EXPECT_FALSE(Singleton<Foreman>::IsEqualsTo(&first));
        EXPECT_FALSE(Shortcuts::IsSingletonSet<Referable>());
    }
    EXPECT_FALSE(Shortcuts::IsSingletonSet<Foreman>());
}

TEST_F(ShortcutsTest, RegisteringNothingIsRefused) {
    Foreman foreman;
    Shortcuts::InitSingleton(&foreman);
    Shortcuts::InitSingleton<Foreman>(nullptr);
    EXPECT_EQ(Shortcuts::Get<Foreman>(), &foreman);
    EXPECT_THAT(TakeErrors(), ElementsAre("Singleton: Foreman was initialized with a null value!"));

    QuillLibCoreShortcuts::InitSingleton<Foreman>(nullptr, true);
    EXPECT_FALSE(Shortcuts::IsSingletonSet<Foreman>());
    EXPECT_EQ(TakeErrors().size(), 1u);
}

} // namespace
