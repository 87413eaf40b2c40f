#pragma once

#include "engine/canvas/drawing/canvas_painter.h"
#include "engine/canvas/layout.h"
#include "engine/canvas/pointer_router.h"
#include "engine/scene/engine.h"

class Canvas;

/// Keeps the canvases and layouts of all scenes: hands out touches at the start of a frame, and lays out at its end.
class CanvasSystem final : public EngineSystem {
public:
    static CanvasSystem& Get() { return Engine::System<CanvasSystem>(); }

    void Run(FrameStage stage) override;

    void Add(Canvas& canvas) { m_canvases.push_back(&canvas); }
    void Remove(Canvas& canvas) { std::erase(m_canvases, &canvas); }
    void Add(LayoutDriver& driver) { m_drivers.emplace_back(driver); }
    void Remove(LayoutDriver& driver) { std::erase(m_drivers, Ref<LayoutDriver>(driver)); }

    /// The visible canvases that sort by themselves, in the order of drawing.
    std::vector<const Canvas*> BackToFront() const;
    CanvasPainter& Painter() { return m_painter; }

    /// Rebuilds the stale ones until they agree with each other.
    static void Settle(std::span<const Ref<LayoutDriver>> drivers);

private:
    std::vector<Canvas*> m_canvases; ///< In the order of their creation, which settles ties.
    std::vector<Ref<LayoutDriver>> m_drivers;
    PointerRouter m_router;
    CanvasPainter m_painter;
};
