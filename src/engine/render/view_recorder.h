#pragma once

#include "engine/render/draw_list.h"

class Camera;
class Material;
struct ModelDraw;

/// The camera's shadows, then its opaque things, then its transparent things and canvases in their order.
DrawList RecordCamera(const Camera& camera, glm::ivec2 size);
/// The overlay canvases.
DrawList RecordOverlay(glm::ivec2 size);
/// Every slot of one model, alone in the studio; the space is the overlay's.
DrawList RecordModel(ModelDraw draw, glm::ivec2 size);
DrawList RecordBlit(const Ref<Texture>& source, glm::ivec2 size, const Material& material);
