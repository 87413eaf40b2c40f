// Covers the screen but for a shrinking hole in the shape of the mask: where its alpha is above a half.
#include "canvas.glsl"

#ifndef VERTEX
uniform float _Progress;
uniform sampler2D _MaskTexture;

// How much larger than the screen the mask starts, so that the shape's own middle uncovers the corners.
const float kStartScale = 4.5;

void main() {
    float left = 1.0 - _Progress;
    vec2 uv = v_place.xy / max(length(v_place.zw) * kStartScale * left * left, 1e-3) * 0.5 + 0.5;
    float shape = texture(_MaskTexture, uv).a;
    float hole = clamp((shape - 0.5) / max(fwidth(shape), 1e-4) + 0.5, 0.0, 1.0);
    bool inside = left > 0.0 && uv == clamp(uv, 0.0, 1.0);
    o_color = FlatColor() * (inside ? 1.0 - hole : 1.0);
}
#endif
