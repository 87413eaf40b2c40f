#include "picture.glsl"

#ifdef FRAGMENT
uniform float _Gain; // = 1

void main() {
    vec4 color = texture(_MainTex, v_uv);
    o_color = vec4(color.rgb * _Gain, color.a);
}
#endif
