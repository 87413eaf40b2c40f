// The input of a vertex shader. ReadVertex() gives the same record for a model, a crowd and a stream of quads.
struct Vertex {
    vec3 local;     // Before the pose and the object's transform.
    vec3 world;
    vec3 normal;    // World space.
    vec2 uv;
    vec4 color;     // With _Color applied.
    float glow;
    float shine;
    float flash;    // _Flash, or what is left of the flash that began at _LastDamageTime.
    float freeze;   // _FreezePercent
    float dissolve; // _Dissolve
    float progress; // _Progress
};

#ifdef STREAM

layout(location = 0) in vec3 a_position;
layout(location = 1) in vec2 a_uv;
layout(location = 2) in vec4 a_color;
layout(location = 3) in vec4 a_data0;
layout(location = 4) in vec4 a_data1;
layout(location = 5) in vec4 a_data2;
uniform vec4 u_tint;
uniform vec4 u_effects;

Vertex ReadVertex() {
    vec3 normal = dot(a_data0.xyz, a_data0.xyz) > 0.0 ? normalize(a_data0.xyz) : vec3(0, 1, 0);
    return Vertex(a_position, a_position, normal, a_uv, a_color * u_tint, 0.0, 0.0, u_effects.x, u_effects.y,
                  u_effects.z, u_effects.w);
}

#else

layout(location = 0) in vec3 a_position;
layout(location = 1) in vec3 a_normal;
layout(location = 2) in vec4 a_color;
layout(location = 3) in vec4 a_surface; // Joint, glow, shine and tint, each 0 to 255.
layout(location = 4) in vec4 i_row0;
layout(location = 5) in vec4 i_row1;
layout(location = 6) in vec4 i_row2;
layout(location = 7) in vec4 i_tint;
layout(location = 8) in vec4 i_effects;
layout(location = 9) in vec4 i_pose;    // Two rows of u_poses and the share of the second.
layout(location = 10) in vec2 a_uv;

#ifdef POSED
uniform highp sampler2D u_poses;

vec4 PoseRow(int row) {
    int column = int(a_surface.x) * 3 + row;
    vec4 value = texelFetch(u_poses, ivec2(column, int(i_pose.x)), 0);
#ifdef BLENDED
    value = mix(value, texelFetch(u_poses, ivec2(column, int(i_pose.y)), 0), i_pose.z);
#endif
    return value;
}
#endif

Vertex ReadVertex() {
    vec4 position = vec4(a_position, 1);
    vec3 normal = a_normal;
#ifdef POSED
    mat3x4 pose = mat3x4(PoseRow(0), PoseRow(1), PoseRow(2));
    position.xyz = position * pose;
    normal = vec4(normal, 0) * pose;
#endif
    // Cofactors keep a normal upright on a stretched object.
    mat3 cofactors = mat3(cross(i_row1.xyz, i_row2.xyz), cross(i_row2.xyz, i_row0.xyz), cross(i_row0.xyz, i_row1.xyz));
    normal = normal * cofactors * sign(dot(i_row0.xyz, cofactors[0]));
    normal *= inversesqrt(max(dot(normal, normal), 1e-30));

    vec3 surface = a_surface.yzw / 255.0;
    vec4 color = a_color * vec4(mix(vec3(1), i_tint.rgb, surface.z), i_tint.a);
    return Vertex(a_position, position * mat3x4(i_row0, i_row1, i_row2), normal, a_uv, color, surface.x,
                  surface.y, i_effects.x, i_effects.y, i_effects.z, i_effects.w);
}

#endif

vec4 ToClip(vec3 world) {
    return u_viewProjection * vec4(world, 1);
}

// Not clamped, so that it interpolates rightly across a large face.
float FogAt(vec3 world) {
    return dot(u_fogPlane, vec4(world, 1));
}
