/*
 * Tests the in-game review flow with a scripted store, and the separate route that opens the store
 * page. A review takes two store calls, first a request that yields a token and then a launch with
 * that token, and EndCall finishes whichever was made last. Prepare and Rate append their answers
 * to one list, so its order shows when each callback came.
 */
#include "engine/platform/device.h"
#include "services/rating/rating_manager.h"
#include "support/game_test.h"

#include <gmock/gmock.h>

namespace {

using testing::ElementsAre;

/// A store whose calls end when the test says so.
struct ScriptedReviews : IReviewService {
    // Holds requests and launches alike, so the last entry is the call now waiting. Each operation
    // is shared with the code under test, which sees the result when the test fills it in.
    std::vector<std::shared_ptr<ReviewOperation>> calls;
    std::vector<std::string> launched;

    std::shared_ptr<const ReviewOperation> RequestReviewFlow() override {
        return calls.emplace_back(std::make_shared<ReviewOperation>());
    }
    std::shared_ptr<const ReviewOperation> LaunchReviewFlow(const std::string& token) override {
        launched.push_back(token);
        // A launch is also an unfinished operation, so it joins the same list.
        return RequestReviewFlow();
    }
};

class Rating : public GameTest {
protected:
    Rating() {
        Manager().UseHandler(std::make_unique<AndroidRatingHandler>(Manager(), [this] {
            auto store = std::make_unique<ScriptedReviews>();
            // The handler owns the store; the fixture keeps a plain pointer to script it.
            m_store = store.get();
            return store;
        }));
    }

    static RatingManager& Manager() { return *Shortcuts::Get<RatingManager>(); }
    void Prepare() {
        Manager().InitRateRequest([this](auto result) { m_answers.emplace_back(EnumName(result)); });
    }
    void Rate() {
        Manager().TryNativeRateGame([this](auto result) { m_answers.emplace_back(EnumName(result)); });
    }

    void EndCall(std::optional<std::string> error = std::nullopt) {
        *m_store->calls.back() = {true, std::move(error), "token"};
        // Gives the waiting code a few frames to notice that the operation is done. A call must
        // have been made before this, since the list's last entry is overwritten.
        RunFrames(3);
    }

    ScriptedReviews* m_store = nullptr;
    std::vector<std::string> m_answers;
};

TEST_F(Rating, WaitsForAPendingPreparationAndAsksOnlyOnce) {
    Prepare();
    Prepare();
    // Rating while the preparation is pending waits for it, and the launch follows as soon as the
    // first call ends.
    Rate();
    EndCall();
    EXPECT_THAT(m_store->launched, ElementsAre("token"));
    // Launching is not enough; the player counts as asked once the launch has ended.
    EXPECT_FALSE(Manager().HasAlreadyAsked());
    EndCall();
    RestartGame();
    Prepare();
    Rate();
    // Answers stand in order of arrival: the second Prepare is turned away at once, before the
    // first succeeds. After the restart both calls answer NOT_NECESSARY, so having asked is saved.
    EXPECT_THAT(m_answers,
                ElementsAre("ALREADY_LOADING", "SUCCESS", "NATIVE_HANDLED", "NOT_NECESSARY", "NOT_NECESSARY"));
}

TEST_F(Rating, PreparesByItselfAndCountsAFailedLaunchAsAsked) {
    Rate();
    // Ends the request that Rate started by itself; the next call ends the launch, with an error.
    // Only the rating gets an answer.
    EndCall();
    EndCall("Busy");
    EXPECT_THAT(m_answers, ElementsAre("NATIVE_UNSUPPORTED"));
    EXPECT_THAT(TakeWarnings(), ElementsAre("Failed to initialize launch review flow with error Busy"));
    EXPECT_TRUE(Manager().HasAlreadyAsked());
}

TEST_F(Rating, ARefusedPreparationIsFinal) {
    Prepare();
    EndCall("NoStore");
    // The failed preparation is not repeated: this answers ALREADY_LOADING, the rating is
    // unsupported, and the store sees no second call.
    Prepare();
    Rate();
    EXPECT_THAT(m_answers, ElementsAre("FAILED", "ALREADY_LOADING", "NATIVE_UNSUPPORTED"));
    EXPECT_EQ(m_store->calls.size(), 1u);
}

TEST_F(Rating, TheStorePageOpensOnlyWithAHost) {
    // Without a host no address may be opened, so the last one must stay as it was.
    const std::string before = Device::LastOpenedAddress();
    Manager().OpenStorePageForRating();
    EXPECT_EQ(Device::LastOpenedAddress(), before);
    Shortcuts::Get<RatingSettings>()->StoreHost = "store.example";
    Manager().OpenStorePageForRating();
    EXPECT_EQ(Device::LastOpenedAddress(), "https://store.example/store/apps/details?id=com.holdfast.game");
    // Opening the page does not count as having asked.
    EXPECT_FALSE(Manager().HasAlreadyAsked());
}

} // namespace
