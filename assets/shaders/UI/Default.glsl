// Draws a canvas element as it is, for one that needs a material of its own.
#include "canvas.glsl"

#ifndef VERTEX
void main() {
    o_color = ElementColor();
}
#endif
