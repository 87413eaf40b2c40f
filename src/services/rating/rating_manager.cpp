/*
 * Decides whether the player may still be asked for a rating, and leaves the asking to a handler
 * that can be replaced. The saved `HasAlreadyAsked` guards both steps: once it is set, neither
 * preparation nor rating reaches the handler.
 */
#include "services/rating/rating_manager.h"

#include "core/holder.h"
#include "core/save/save_slot_data.h"
#include "core/shortcuts.h"
#include "engine/assets/fields.h"

inline namespace QuillLib {

REGISTER_TYPE(RatingSaveData);
REGISTER_COMPONENT(RatingManager);

std::shared_ptr<RatingSaveData> RatingSaveData::Load() {
    return LoadModuleRecord<RatingSaveData>();
}

void RatingSaveData::Describe(Fields& fields) {
    fields.Optional("HasAlreadyAsked", HasAlreadyAsked);
}

void RatingManager::RunOnStart() {
    QuillLibCoreShortcuts::InitSingleton(CreateHolder<RatingManager>("Rating Manager").Get());
}

void RatingManager::OnCreate() {
    // Gives the manager a handler from the start, so a request made before `UseHandler` is called
    // from outside still gets an answer.
    UseHandler(std::make_unique<GenericRatingHandler>());
    m_saveData = QuillLib::RatingSaveData::Load();
}

void RatingManager::UseHandler(std::unique_ptr<IRatingHandler> handler) {
    // A handler's routines may run on this component and use the handler, so they stop before the
    // assignment destroys it. Callbacks they had yet to answer are not called.
    StopAllRoutines();
    m_ratingHandler = std::move(handler);
    m_ratingHandler->Init();
}

void RatingManager::InitRateRequest(std::function<void(InitializeRatingResult)> callback) {
    if (!HasAlreadyAsked())
        m_ratingHandler->InitializeRating(std::move(callback));
    else if (callback)
        callback(InitializeRatingResult::NOT_NECESSARY);
}

void RatingManager::TryNativeRateGame(std::function<void(NativeRateGameResult)> callback) {
    const auto answer = [this, callback = std::move(callback)](NativeRateGameResult result) {
        // Set for each result, `NATIVE_UNSUPPORTED` included, so one answered attempt is the last.
        m_saveData->HasAlreadyAsked = true;
        if (callback)
            callback(result);
    };
    if (HasAlreadyAsked())
        answer(NativeRateGameResult::NOT_NECESSARY);
    else
        m_ratingHandler->NativeRateGame(answer);
}

} // namespace QuillLib
