#define DIRECTIONS 12
#include "outline.glsl"
