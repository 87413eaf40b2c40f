#include "canvas.glsl"

#ifndef VERTEX
void main() {
    o_color = FieldColor();
}
#endif
