#include "engine/canvas/text.h"
#include "engine/particles/particle_system.h"
#include "ui_framework/currency/currency_fx_ui.h"
#include "ui_framework/kit/kit_test.h"
#include "ui_framework/views/ui_view.h"

namespace {

class FlyIn : public KitTest {
protected:
    FlyIn() { Build(); }

    void Build() {
        m_screen = Spawn(R"({"template": "ui/view",
            "with": {"nameless": true, "startsHidden": false, "hideBy": "DISABLE_CANVAS"},
            "children": [{"template": "ui/counter", "anchor": "top-left"}, {"name": "Second", "template": "ui/fly_in"},
                         {"template": "ui/fly_in"}]})");
        m_fx = &Part<CurrencyFXUI>(m_screen, "FlyIn");
        RunSeconds(0.5);
    }

    Ref<Object> m_screen;
    Ref<CurrencyFXUI> m_fx;
    int m_ends = 0;
};

TEST_F(FlyIn, PaysBurstByBurstAsTheCoinsReachTheCounter) {
    std::vector<float> credits;
    Shortcuts::Inventory().OnGlobalWalletUpdated.Add(
        this, [&](const Ref<GCurrency>&, float now, float old) { credits.push_back(now - old); });
    ParticleSystem& coins = *m_fx->GetComponent<ParticleSystem>();
    m_fx->Play(25, true, [&] {
        ++m_ends;
        EXPECT_EQ(coins.ParticleCount(), 0);
    });
    ASSERT_TRUE(RunUntil([&] { return coins.ParticleCount() > 0 && coins.Particles()[0].Age() > 0.98f; }, 2));
    EXPECT_LT(glm::distance(coins.Particles()[0].position, coins.ToParticleSpace(m_fx->PosToReach()->Position())), 100);

    RunSeconds(2);
    EXPECT_THAT(credits, testing::ElementsAre(2, 2, 2, 2, 2, 2, 2, 2, 2, 7));
    EXPECT_EQ(m_ends, 1);
    EXPECT_THAT(Canvases::VisibleTexts(), testing::ElementsAre("25"));
    EXPECT_EQ(m_screen->FindDescendant("Counter")->LocalScale(), Vec3(1));
}

TEST_F(FlyIn, OverlappingPlaysEachPayTheirOwnEvenInAHiddenView) {
    m_fx->Play(100, false, [&] { ++m_ends; });
    RunSeconds(0.9);
    m_fx->Play(3, false, [&] { ++m_ends; });
    m_screen->GetComponent<UIView>()->Hide(true);
    RunSeconds(3);
    EXPECT_EQ(Coins(), 103);
    EXPECT_EQ(m_ends, 2);
    m_screen->GetComponent<UIView>()->Show(true);
    EXPECT_EQ(Part<Text>(m_screen, "Label").GetText(), "103");
}

TEST_F(FlyIn, DeactivationPaysTheRestAndEndsOnce) {
    m_fx->Play(100, true, [&] {
        ++m_ends;
        EXPECT_EQ(Coins(), 100);
    });
    ASSERT_TRUE(RunUntil([] { return Coins() > 0; }, 2));
    m_screen->SetActive(false);
    EXPECT_EQ(m_ends, 1);
    m_fx->Play(5, true, [&] { ++m_ends; });
    m_screen->SetActive(true);
    RunSeconds(3);
    EXPECT_EQ(Coins(), 105);
    EXPECT_EQ(m_ends, 2);
}

TEST_F(FlyIn, WhatIsOwedIsInTheSaveWhenTheGameIsLeft) {
    const std::function<void()> ways[] = {[] { Engine::Get().NotifyFocus(false); },
                                          [] { Engine::Get().NotifyPause(true); }, [this] { RestartGame(); }};
    float expected = 0;
    for (const auto& leave : ways) {
        m_ends = 0;
        // The end of one payout starts another, on an effect that hears of the leaving earlier.
        m_fx->Play(100, true, [&] { Part<CurrencyFXUI>(m_screen, "Second").Play(7, true, [&] { ++m_ends; }); });
        RunSeconds(0.9);
        leave();
        EXPECT_EQ(m_ends, 1);
        RunSeconds(3);
        EXPECT_EQ(Coins(), expected += 107);
        CrashAndRestartGame();
        EXPECT_EQ(Coins(), expected);
        EXPECT_EQ(m_ends, 1);
        Build();
    }
}

} // namespace
