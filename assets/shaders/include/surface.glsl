// A sunlit, shadowed, fogged surface, lit once per face. Before including this a shader may define
//   FACE_HOOK  and  void Face(inout Vertex v)                                  to change a face before it is lit, and
//   PIXEL_HOOK and  vec4 Pixel(vec4 color, vec3 local, vec3 world)             to change each lit pixel.
#define FLAT_FACES

#if defined(PIXEL_HOOK) || defined(DISSOLVE)
#define NEEDS_POSITION
VARYING vec3 v_local;
VARYING vec3 v_world;
flat VARYING float v_dissolve;
#endif
#ifdef TEXTURED
VARYING vec2 v_uv;
#endif
flat VARYING vec4 v_shade;
flat VARYING vec3 v_sun;
VARYING vec4 v_shadowAndFog;

#ifdef VERTEX
#include "lighting.glsl"
uniform vec4 _Emission;
uniform vec4 _FlashColor; // = 1 1 1 1
uniform vec4 _Recolor;
uniform float _Shine;
uniform float _ReplacePercent; // Blends to the flash colour, as a value of the material.
uniform float _ClearUntil;     // Where fog is thinner than this, it hides less than it would.

void main() {
    Vertex v = ReadVertex();
    float brightness = dot(v.color.rgb, vec3(0.3, 0.55, 0.15));
    v.color.rgb = mix(v.color.rgb, _Recolor.rgb * (0.62 + 0.45 * brightness), _Recolor.a);
    v.color.rgb = mix(v.color.rgb, vec3(0.5, 0.8, 1.0) * (0.7 + 0.4 * brightness), clamp(v.freeze, 0.0, 1.0) * 0.85);
#ifdef FACE_HOOK
    Face(v);
#endif
    Lighting light = Light(v.color.rgb, v.world, v.normal, max(v.shine, _Shine), v.glow);
    float flash = max(v.flash * _FlashColor.a, _ReplacePercent);
    v_shade = vec4(mix(light.shade + _Emission.rgb, _FlashColor.rgb, flash), v.color.a);
    v_sun = light.sun * (1.0 - flash);
    float fog = FogAt(v.world);
    if (_ClearUntil > 0.0)
        fog *= clamp(fog / _ClearUntil, 0.0, 1.0);
    v_shadowAndFog = vec4(ShadowCoordinate(v.world, v.normal), fog);
#ifdef NEEDS_POSITION
    v_local = v.local;
    v_world = v.world;
    v_dissolve = v.dissolve;
#endif
#ifdef TEXTURED
    v_uv = v.uv;
#endif
    gl_Position = ToClip(v.world);
}
#else
uniform highp sampler2DShadow u_shadowMap;
uniform sampler2D _MainTex;
uniform vec4 _DissolveColor; // = 1 0.6 0.2 1

void main() {
#ifdef SHADOWED
    vec4 color = vec4(v_shade.rgb + v_sun * texture(u_shadowMap, v_shadowAndFog.xyz), v_shade.a);
#else
    vec4 color = vec4(v_shade.rgb + v_sun, v_shade.a);
#endif
#ifdef TEXTURED
    color *= texture(_MainTex, v_uv);
#endif
#ifdef PIXEL_HOOK
    color = Pixel(color, v_local, v_world);
#endif
#ifdef DISSOLVE
    // Crumbles in little cubes, each glowing just before it goes.
    float crumb = fract(sin(dot(floor(v_local * 9.0 + 0.37), vec3(12.9898, 78.233, 37.719))) * 437.585);
    if (crumb < v_dissolve)
        discard;
    color.rgb = mix(color.rgb, _DissolveColor.rgb, step(crumb, v_dissolve * 1.25));
#endif
#ifdef _ALPHATEST_ON
    if (color.a < 0.5)
        discard;
#endif
    o_color = vec4(mix(color.rgb, u_fogColor.rgb, clamp(v_shadowAndFog.w, 0.0, 1.0)), color.a);
}
#endif
