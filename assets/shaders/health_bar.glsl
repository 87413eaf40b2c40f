// A rounded bar with an ink edge, on a quad. The fill's colour runs from _LowLifeColor to _HighLifeColor as it grows.
VARYING vec2 v_uv;
flat VARYING float v_fill;

#ifdef VERTEX
void main() {
    Vertex v = ReadVertex();
    v_uv = v.local.xy + 0.5;
    v_fill = v.progress;
    gl_Position = ToClip(v.world);
}
#else
uniform vec4 _LowLifeColor; // = 1 0 0 1
uniform vec4 _HighLifeColor; // = 0 1 0 1
uniform vec4 _EdgeColor; // = 0.106 0.122 0.231 1
uniform vec4 _TrackColor; // = 0.165 0.188 0.376 1
uniform float _Aspect; // = 5
uniform float _TickCount; // = 1

const float kEdge = 0.17;
const float kMostTicks = 12.0; // More would blur into one another.

void main() {
    // In units of the bar's height.
    vec2 at = (v_uv - 0.5) * vec2(_Aspect, 1);
    float pixel = fwidth(at.y);
    float outside = length(vec2(max(abs(at.x) - (_Aspect - 1.0) * 0.5, 0.0), at.y)) - 0.5;
    float width = _Aspect - 2.0 * kEdge;
    float along = at.x / width + 0.5;

    vec3 health = mix(_LowLifeColor.rgb, _HighLifeColor.rgb, smoothstep(0.15, 0.7, v_fill));
    health *= 1.0 + at.y * 0.45;
    vec3 color = mix(_TrackColor.rgb, health, clamp((v_fill - along) * width / pixel + 0.5, 0.0, 1.0));
    if (_TickCount > 1.5) {
        float ticks = _TickCount / ceil(_TickCount / kMostTicks);
        float toTick = abs(fract(along * ticks + 0.5) - 0.5) / ticks * width;
        color = mix(color, _EdgeColor.rgb, 0.45 * clamp(1.0 - toTick / pixel, 0.0, 1.0));
    }
    color = mix(color, _EdgeColor.rgb, clamp((outside + kEdge) / pixel + 0.5, 0.0, 1.0));
    o_color = vec4(color, clamp(-outside / pixel, 0.0, 1.0));
}
#endif
