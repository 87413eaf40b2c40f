// Depth as the sun sees it.
#define FLAT_FACES

#ifdef VERTEX
void main() {
    gl_Position = ToClip(ReadVertex().world);
    // A caster nearer to the sun than the map reaches is flattened on to it instead of being clipped away.
    gl_Position.z = max(gl_Position.z, -1.0);
}
#else
void main() {
}
#endif
