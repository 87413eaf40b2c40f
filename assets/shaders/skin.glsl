// The player's suit. A keyword picks the pattern that covers the tinted parts of the model, in _ColorA and _ColorB.
#define FACE_HOOK
#define PIXEL_HOOK

flat VARYING float v_suit;

#ifdef VERTEX
uniform vec4 _OutlineColor; // = 0 0 0 0
uniform float _Ghostly;

void Face(inout Vertex v) {
#ifdef STREAM
    float tinted = 1.0;
#else
    float tinted = a_surface.w / 255.0;
#endif
    v_suit = tinted * (1.0 - v.flash) * (1.0 - clamp(v.freeze, 0.0, 1.0));
    // Faces seen edge on are the figure's outline.
    float edge = 1.0 - abs(dot(v.normal, normalize(v.world * u_eye.w - u_eye.xyz)));
    v.color.rgb = mix(v.color.rgb, _OutlineColor.rgb, _OutlineColor.a * smoothstep(0.72, 0.95, edge) * 0.7);
    v.glow = max(v.glow, _Ghostly * edge);
}
#else
uniform vec4 _ColorA;
uniform vec4 _ColorB;
uniform float _UnscaledTime; // Set on the body of whoever wears the skin; a picture of it goes by the clock.

float Speck(vec3 cell) {
    return fract(sin(dot(cell, vec3(12.9898, 78.233, 37.719))) * 437.585);
}

// Smooth and wavy, from about -1 to 1.
float Swirl(vec3 p, float time) {
    p += 0.6 * sin(p.yzx * 1.3 + time);
    return dot(sin(p), cos(p.zxy)) * 0.7;
}

vec4 Pixel(vec4 color, vec3 local, vec3 world) {
    float time = _UnscaledTime > 0.0 ? _UnscaledTime : u_time.y;
    vec3 paint = vec3(1);
    vec3 light = vec3(0);
#if defined(RAINBOW)
    float hue = floor((local.y * 0.8 + local.z * 0.55 - time * 0.3) * 9.0) / 9.0;
    paint = mix(vec3(1), clamp(abs(fract(hue + vec3(0, 0.667, 0.333)) * 6.0 - 3.0) - 1.0, 0.0, 1.0), 0.85);
#elif defined(HALVES)
    paint = (local.x > 0.0) == (local.y > 1.3 || local.y < 0.66) ? _ColorA.rgb : _ColorB.rgb;
#elif defined(STRIPES)
    paint = fract((local.x + local.y + local.z * 0.6) * 3.2) < 0.5 ? _ColorA.rgb : _ColorB.rgb;
#elif defined(STARS)
    paint = mix(_ColorA.rgb, _ColorB.rgb, smoothstep(-0.3, 0.9, Swirl(local * 5.0, time * 0.3)));
    float star = Speck(floor(local * 19.0 + 0.37));
    light = vec3(step(0.94, star) * (0.65 + 0.35 * sin(time * 4.0 + star * 300.0)));
#elif defined(GRID)
    vec3 gap = abs(fract(local * 3.6 + vec3(0, 0.1, 0.25)) - 0.5);
    paint = _ColorA.rgb;
    light = step(min(gap.y, gap.z), 0.1) * mix(_ColorB.rgb, _ColorB.grb, 0.5 + 0.5 * sin(local.y * 4.0 - time * 3.0));
#elif defined(VEINS)
    float vein = 1.0 - smoothstep(0.1, 0.28, abs(Swirl(local * 8.0, time * 0.8)));
    paint = _ColorA.rgb;
    light = _ColorB.rgb * vein * _ColorB.a;
#elif defined(SHORE)
    float tide = fract((local.y + local.z * 0.5 + 0.05 * sin(local.x * 14.0 + time * 2.5)) * 1.25 + 0.1);
    paint = tide < 0.45 ? _ColorA.rgb : tide < 0.56 ? vec3(1) : _ColorB.rgb;
#elif defined(BUBBLES)
    vec3 cell = fract(local * 4.5 + vec3(0.5, -time * 0.5, 0.2) + 0.2 * sin(local.zxy * 9.0)) - 0.5;
    paint = length(cell) < 0.4 ? _ColorB.rgb : _ColorA.rgb;
#endif
    return vec4(mix(color.rgb, color.rgb * paint + light, v_suit), color.a);
}
#endif

#include "surface.glsl"
