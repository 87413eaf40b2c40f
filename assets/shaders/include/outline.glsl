// Puts a line of _OutlineSize texels round whatever is opaque in a premultiplied picture, looking DIRECTIONS ways.
#include "picture.glsl"

#ifdef FRAGMENT
uniform float _OutlineSize;
uniform vec4 _OutlineColor; // = 0.106 0.122 0.231 1

void main() {
    float near = 0.0;
    for (int i = 0; i < DIRECTIONS; ++i) {
        float angle = 6.2831853 * float(i) / float(DIRECTIONS);
        // Every other look is shorter, so that a part thinner than the line leaves no gap in it.
        float reach = _OutlineSize * (i % 2 == 0 ? 1.0 : 0.55);
        near = max(near, texture(_MainTex, v_uv + vec2(cos(angle), sin(angle)) * reach * _MainTex_TexelSize.xy).a);
    }
    vec4 picture = texture(_MainTex, v_uv);
    o_color = picture + vec4(_OutlineColor.rgb, 1) * _OutlineColor.a * near * (1.0 - picture.a);
}
#endif
