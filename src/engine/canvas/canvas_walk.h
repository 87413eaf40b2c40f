#pragma once

#include "engine/canvas/canvas_element.h"

#include <functional>

class Canvas;

/// The one way through a canvas's objects, which drawing, touches and queries share.
namespace CanvasWalk {

/// A picture leaves out what groups have faded away; touches, what they let fingers through.
enum class For { Picture, Touches };

using Visitor = std::function<void(Component&, const CanvasState&)>;

/// Visits the enabled components of the canvas's active objects from back to front, leaving out nested canvases that
/// are disabled or sort by themselves. The visitor must not change the tree.
void Visit(const Canvas& canvas, For purpose, const Visitor& visit);

/// The state that a walk has at the object.
CanvasState StateOf(const Object& object, For purpose = For::Touches);

} // namespace CanvasWalk
