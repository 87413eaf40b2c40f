#pragma once

#include "core/settings_asset.h"
#include "engine/scene/component.h"

inline namespace QuillLib {

enum class InitializeRatingResult { NOT_NECESSARY, ALREADY_LOADING, FAILED, SUCCESS };
enum class NativeRateGameResult { NOT_NECESSARY, NATIVE_UNSUPPORTED, NATIVE_HANDLED };

class RatingSettings : public SettingsAssetSingleton<RatingSettings> {
public:
    std::string AppStoreId;
    /// Such as "store.example.com". While it is empty the game has no store page.
    std::string StoreHost;

private:
    void Describe(Fields& fields) override;
};

/// How a device asks for a rating. Callbacks may be empty.
class IRatingHandler {
public:
    virtual ~IRatingHandler() = default;

    virtual void Init() = 0;
    virtual void InitializeRating(std::function<void(InitializeRatingResult)> callback) = 0;
    virtual void NativeRateGame(std::function<void(NativeRateGameResult)> callback) = 0;
    virtual void OpenStorePageForRating() = 0;
};

/// For a platform without a review dialog: all it can do is open the store page.
class GenericRatingHandler final : public IRatingHandler {
public:
    void Init() override {}
    void InitializeRating(std::function<void(InitializeRatingResult)> callback) override;
    void NativeRateGame(std::function<void(NativeRateGameResult)> callback) override;
    void OpenStorePageForRating() override;
};

/// A call to the store's review service, which fills it in when it ends.
struct ReviewOperation {
    bool IsDone = false;
    std::optional<std::string> Error; ///< The name of the service's error code.
    std::string Token;                ///< Of a prepared review.
};

/// The store's in-app review.
class IReviewService {
public:
    virtual ~IReviewService() = default;

    virtual std::shared_ptr<const ReviewOperation> RequestReviewFlow() = 0;
    virtual std::shared_ptr<const ReviewOperation> LaunchReviewFlow(const std::string& token) = 0;
};

/// Prepares a review with the store, then launches its dialog. A refused preparation is final for the run.
class AndroidRatingHandler final : public IRatingHandler {
public:
    using ServiceFactory = std::function<std::unique_ptr<IReviewService>()>;

    /// Its routines run on `host`, which owns it.
    AndroidRatingHandler(Component& host, ServiceFactory makeService)
        : m_host(host), m_makeService(std::move(makeService)) {}

    void Init() override { m_reviewManager = m_makeService(); }
    void InitializeRating(std::function<void(InitializeRatingResult)> callback) override;
    void NativeRateGame(std::function<void(NativeRateGameResult)> callback) override;
    void OpenStorePageForRating() override;

private:
    Routine Prepare(std::function<void(InitializeRatingResult)> callback);
    Routine Rate(std::function<void(NativeRateGameResult)> callback);

    Component& m_host;
    ServiceFactory m_makeService;
    std::unique_ptr<IReviewService> m_reviewManager;
    std::shared_ptr<const ReviewOperation> m_requestFlowOperation; ///< Pending, or failed.
    std::optional<std::string> m_playReviewInfo;
};

} // namespace QuillLib
