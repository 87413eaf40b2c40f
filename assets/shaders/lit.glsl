// The everyday surface of the world.
#include "surface.glsl"
