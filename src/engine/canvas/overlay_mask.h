#pragma once

#include "engine/physics/layers.h"

namespace Canvases {

/// The layers whose overlay canvases are drawn: what a culling mask is to a camera. Touches are not affected.
inline LayerMask overlayMask = LayerMask::All();

} // namespace Canvases
