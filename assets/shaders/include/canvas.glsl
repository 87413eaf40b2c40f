// For shaders of canvas elements: supplies the vertex shader and the element's own premultiplied colour. A material
// for an Image or a Text includes this and starts from ElementColor() and RectUv().
VARYING vec2 v_uv;      // In the texture; for a box its radius and outline width, for rays their number.
VARYING vec4 v_color;
VARYING vec4 v_place;   // The point from the middle of the element's rectangle, then half the rectangle's size.
VARYING vec4 v_detail;
VARYING vec4 v_outline;

#ifdef VERTEX
void main() {
    v_uv = a_uv;
    v_color = a_color * u_tint;
    v_place = a_data0;
    v_detail = a_data1;
    v_outline = a_data2;
    gl_Position = ToClip(a_position);
}
#else
uniform sampler2D _MainTex;
uniform float _Brush; // Which of the functions below draws this element; the order of Brush in canvas_painter.h.

vec2 RectUv() {
    return v_place.xy / max(v_place.zw, 1e-3) * 0.5 + 0.5;
}

vec4 FlatColor() {
    return vec4(v_color.rgb, 1) * v_color.a;
}

float DepthInBox(vec2 point, vec2 halfSize, float radius) {
    vec2 q = abs(point) - halfSize + radius;
    return radius - length(max(q, 0.0)) - min(max(q.x, q.y), 0.0);
}

// v_detail: the height of the lip, the strength of the gloss, the width of a soft edge, the thickness of a ring.
vec4 BoxColor() {
    vec2 point = v_place.xy, halfSize = v_place.zw;
    float radius = v_uv.x, outline = v_uv.y;
    float perPixel = 1.0 / max(length(vec2(dFdx(point.x), dFdy(point.x))), max(v_detail.z, 1e-4));

    float depth = DepthInBox(point, halfSize, radius);
    depth = min(depth, v_detail.w - depth);
    float faceDepth = min(depth, DepthInBox(point - vec2(0, v_detail.x), halfSize, radius));
    vec3 cover = clamp((vec3(depth, depth, faceDepth) - vec3(0, outline, outline)) * perPixel, 0.0, 1.0);
    cover = v_detail.z > 0.0 ? cover * cover * (3.0 - 2.0 * cover) : cover;

    float glossRadius = min(halfSize.y * 0.28, 26.0);
    vec2 glossAt = vec2(max(abs(point.x) - halfSize.x + outline + radius * 0.35 + glossRadius, 0.0),
                        point.y - halfSize.y + outline + glossRadius * 1.3);
    float gloss = clamp((glossRadius - length(glossAt)) * perPixel, 0.0, 1.0) * v_detail.y;

    // Darker and a little more saturated, which lands on the palette's own lip colours.
    vec3 lip = v_color.rgb * (0.5 + 0.28 * v_color.rgb);
    vec4 body = vec4(mix(v_color.rgb, vec3(1), gloss) * cover.z + lip * (cover.y - cover.z), cover.y);
    return body * v_color.a + vec4(v_outline.rgb, 1) * (v_outline.a * (cover.x - cover.y));
}

vec4 RadianceColor() {
    vec2 point = v_place.xy / v_place.zw;
    float fade = max(1.0 - length(point), 0.0);
    float rays = smoothstep(-0.25, 0.25, cos(atan(point.x, point.y + 1e-6) * v_uv.x));
    float strength = v_uv.x > 0.0 ? min(fade * 1.6, 1.0) * max(rays, fade * fade) : fade * fade * (3.0 - 2.0 * fade);
    return FlatColor() * strength;
}

// v_detail: the field's value on the edge to draw, and how much the field changes across the whole texture.
vec4 FieldColor() {
    float perPixel = length(vec2(dFdx(v_uv.x), dFdy(v_uv.x))) * v_detail.y;
    return FlatColor() * clamp((texture(_MainTex, v_uv).r - v_detail.x) / max(perPixel, 1e-4) + 0.5, 0.0, 1.0);
}

// v_detail: how grey, how much a silhouette, and whether the texture is premultiplied.
vec4 PictureColor() {
    vec4 texel = texture(_MainTex, v_uv);
    texel.rgb *= max(texel.a, v_detail.z);
    texel.rgb = mix(texel.rgb, vec3(dot(texel.rgb, vec3(0.3, 0.59, 0.11))), v_detail.x);
    texel.rgb = mix(texel.rgb, texel.aaa, v_detail.y);
    return texel * FlatColor();
}

vec4 ElementColor() {
    if (_Brush < 0.5)
        return FlatColor();
    if (_Brush < 1.5)
        return BoxColor();
    if (_Brush < 2.5)
        return RadianceColor();
    return _Brush < 3.5 ? FieldColor() : PictureColor();
}
#endif
