// The trails of infinite mode's endless ground, which wind, cross and repeat. InfiniteWorld::IsOnTrail has the same rule.
#include "facets.glsl"
uniform vec4 _Pattern; // = 0 0 20 36   Its middle, then half the size at which it repeats.
uniform vec4 _Trails;  // = 20 24 2.6 0   How far apart those along Z are, and those along X; how far they sway.

// The ground is lit as if it were white, so that each pixel can have a colour of its own. It is more than white, since
// fog takes a third of it where the player stands.
flat VARYING vec3 v_ground;
#ifdef VERTEX
void Face(inout Vertex v) {
    v_ground = v.color.rgb;
    v.color.rgb = vec3(1.2);
}
#else

vec2 InPattern(vec3 world) {
    return world.xz - _Pattern.xy;
}

// Metres to the middle of the nearest trail along Z, and of the nearest along X.
vec2 ToTrails(vec2 place) {
    vec2 middle = _Trails.z * sin(place.yx / _Pattern.wz * 3.14159265);
    return abs(mod(place - middle + _Trails.xy / 2.0, _Trails.xy) - _Trails.xy / 2.0);
}

// As step(), with a smooth edge.
float Above(float edge, float value) {
    return clamp((value - edge) / max(fwidth(value), 1e-5) + 0.5, 0.0, 1.0);
}
#endif
