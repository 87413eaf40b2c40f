#pragma once

/// The OpenGL ES 3.0 context that everything is drawn with: the window's, or else one of our own without a surface.
namespace GlContext {

/// Takes the context that is current on this thread.
void AdoptCurrent();
/// Makes sure that there is one, and throws a message for the player when there cannot be.
void Require();
/// Says that the context is about to go, with everything in it.
void Abandon();

/// Counts contexts; 0 while there is none. A driver object belongs to the generation that made it.
int Generation();
/// Whether the processor does the drawing.
bool IsSoftware();
/// The same, of the context that is current on this thread, whether it has been taken or not.
bool IsCurrentSoftware();
/// Logs what the driver has objected to since the last call.
void LogErrors();

} // namespace GlContext
