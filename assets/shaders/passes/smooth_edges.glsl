// Anti-aliasing after the fact: where brightness steps, a pixel is blurred along the step.
#include "picture.glsl"

#ifdef FRAGMENT
const vec3 kBrightness = vec3(0.3, 0.55, 0.15);

void main() {
    ivec2 pixel = ivec2(gl_FragCoord.xy);
    ivec2 last = ivec2(_MainTex_TexelSize.zw) - 1;
    vec3 centre = texelFetch(_MainTex, pixel, 0).rgb;
    vec3 left = texelFetch(_MainTex, ivec2(max(pixel.x - 1, 0), pixel.y), 0).rgb;
    vec3 right = texelFetch(_MainTex, ivec2(min(pixel.x + 1, last.x), pixel.y), 0).rgb;
    vec3 down = texelFetch(_MainTex, ivec2(pixel.x, max(pixel.y - 1, 0)), 0).rgb;
    vec3 up = texelFetch(_MainTex, ivec2(pixel.x, min(pixel.y + 1, last.y)), 0).rgb;
    vec2 slope = abs(vec2(dot(right - left, kBrightness), dot(up - down, kBrightness)));

    // Along a straight run of an edge its neighbours equal the pixel, so only the corners of the stairs change.
    float level = slope.y / (slope.x + slope.y + 1e-4);
    vec3 along = mix(up + down, left + right, level) * 0.5;
    vec3 around = (left + right + up + down) * 0.25;
    float strength = min((slope.x + slope.y) * 14.0, 1.0);
    o_color = vec4(mix(centre, mix(along, around, 0.3), 0.62 * strength), 1);
}
#endif
