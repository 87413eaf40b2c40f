// Streets between blocks of paving and lawn, in world space, with kerbs, a line in the middle, and crossings where they
// meet.
#define FACE_HOOK
#define PIXEL_HOOK
#include "trails.glsl"

#ifdef FRAGMENT
uniform vec4 _TrailColor;
uniform vec4 _PatchColor;
uniform vec4 _LineColor;

vec4 Pixel(vec4 light, vec3 local, vec3 world) {
    vec2 place = InPattern(world);
    vec2 toStreets = ToTrails(place);
    float toStreet = min(toStreets.x, toStreets.y);
    float toOther = max(toStreets.x, toStreets.y);
    float along = toStreets.x < toStreets.y ? place.y : place.x;
    float height = Facets(mat2(0.28, 0.11, -0.2, 0.26) * world.xz);

    vec2 fromJoint = 0.5 - abs(fract(place / 2.4) - 0.5);
    vec3 paving = v_ground * (0.79 + step(0.36, height) * 0.07 + step(0.022, min(fromJoint.x, fromJoint.y)) * 0.14);
    vec3 lawn = _PatchColor.rgb * (1.0 - step(0.7, height) * 0.08);
    vec3 block = mix(paving, lawn, Above(0.55, height));

    float dash = (1.0 - Above(0.09, toStreet)) * step(0.45, fract(along / 2.6)) * step(5.6, toOther);
    float stripe = step(0.5, fract(toStreet / 0.95 + 0.25)) * step(toStreet, 2.3);
    stripe *= step(3.4, toOther) * step(toOther, 5.0);
    vec3 street = mix(_TrailColor.rgb * (1.0 - step(0.5, height) * 0.06), _LineColor.rgb, max(dash, stripe));

    vec3 kerb = v_ground * 1.25;
    return vec4(light.rgb * mix(mix(street, kerb, Above(2.75, toStreet)), block, Above(3.1, toStreet)), light.a);
}
#endif
#include "surface.glsl"
