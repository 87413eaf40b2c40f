/*
 * Gives the pointer router its turn in the input stage. In the layout stage it fits the canvases
 * to the screen first, so that the layout drivers look at their children and rebuild against sizes
 * that are already right. BackToFront keeps nothing between calls: it filters and sorts the
 * registered canvases each time.
 */
#include "engine/canvas/canvas_system.h"

#include "engine/canvas/canvas.h"
#include "engine/canvas/layout.h"
#include "engine/render/camera.h"

void CanvasSystem::Run(FrameStage stage) {
    if (stage == FrameStage::Input)
        m_router.Update();
    if (stage != FrameStage::Layout)
        return;
    for (Canvas* canvas : m_canvases)
        canvas->FitToScreen();
    for (const auto& driver : m_drivers)
        driver->WatchChildren();
    Settle(m_drivers);
}

void CanvasSystem::Settle(std::span<const Ref<LayoutDriver>> drivers) {
    // Widths pass down and heights up, a level or more each round. The limit only stops layouts that fight.
    constexpr int kMostRounds = 8;
    bool busy = true;
    for (int round = 0; busy && round < kMostRounds; ++round) {
        busy = false;
        // The call stands to the left of `||` so that each driver gets its turn even after another
        // has reported work.
        for (const auto& driver : drivers)
            busy = driver->RebuildIfStale() || busy;
    }
}

std::vector<const Canvas*> CanvasSystem::BackToFront() const {
    std::vector<const Canvas*> canvases;
    for (const Canvas* canvas : m_canvases) {
        if (canvas->IsVisible() && canvas->SortsByItself() && (canvas->IsOverlay() || canvas->ViewingCamera()))
            canvases.push_back(canvas);
    }
    // Tuples compare from left to right, and the distance is negated, so of two canvases otherwise
    // equal at 5 and 10 units the farther one, at -10, is drawn first.
    std::ranges::stable_sort(canvases, {}, [](const Canvas* canvas) {
        const auto camera = canvas->ViewingCamera();
        // An infinite depth puts canvases without a camera after those that have one, and so on
        // top.
        if (!camera)
            return std::tuple(Math::kInfinity, SortingLayer::Ui, canvas->SortingOrder(), 0.0f);
        const float distance = glm::dot(canvas->Root().Position() - camera->Position(), camera->Owner().Forward());
        return std::tuple(camera->depth, canvas->GetSortingLayer(), canvas->SortingOrder(), -distance);
    });
    return canvases;
}
