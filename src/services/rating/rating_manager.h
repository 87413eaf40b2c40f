#pragma once

#include "services/rating/rating_handlers.h"

inline namespace QuillLib {

struct RatingSaveData : Described {
    bool HasAlreadyAsked = false;

    static std::shared_ptr<RatingSaveData> Load();
    void Describe(Fields& fields) override;
};

/// Asks the player to rate the game, once in a save at most. Callbacks may be empty.
class RatingManager : public Component {
public:
    static void RunOnStart();

    /// For a platform with a review service of its own. The desktop has none.
    void UseHandler(std::unique_ptr<IRatingHandler> handler);

    const QuillLib::RatingSaveData& RatingSaveData() const { return *m_saveData; }
    bool HasAlreadyAsked() const { return m_saveData->HasAlreadyAsked; }

    void InitRateRequest(std::function<void(InitializeRatingResult)> callback);
    /// Any answer counts as having asked.
    void TryNativeRateGame(std::function<void(NativeRateGameResult)> callback);
    void OpenStorePageForRating() { m_ratingHandler->OpenStorePageForRating(); }

private:
    void OnCreate() override;

    std::unique_ptr<IRatingHandler> m_ratingHandler;
    std::shared_ptr<QuillLib::RatingSaveData> m_saveData;
};

} // namespace QuillLib
