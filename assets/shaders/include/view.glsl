// What every draw of one view shares. Mirrors ViewUniforms in engine/render/draw_list.h.
layout(std140) uniform View {
    mat4 u_viewProjection;
    mat4 u_worldToShadow;
    vec4 u_eye;           // w is 0 for an orthographic view, and xyz is then the direction towards the viewer.
    vec4 u_toSun;         // w is how far a shadow lookup is pushed off its surface, in metres.
    vec4 u_sunColor;
    vec4 u_ambientSky;
    vec4 u_ambientGround;
    vec4 u_fogColor;
    vec4 u_fogPlane;      // Its dot product with a point is 0 where the fog starts and 1 where it is full.
    vec4 u_time;          // Scaled seconds, unscaled seconds.
    vec4 u_targetSize;    // Width and height in pixels, then their reciprocals.
};
