#define DIRECTIONS 24
#include "outline.glsl"
