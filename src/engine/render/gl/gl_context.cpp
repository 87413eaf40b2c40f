/*
 * Makes or takes over an OpenGL ES context and numbers it, so that holders of driver objects can
 * tell whether theirs still exist. `Require` creates a context without a surface only when none
 * has been taken, then passes it to `AdoptCurrent`, which notes the kind of driver and raises the
 * generation. `Abandon` sets the generation back to 0.
 */
#include "engine/render/gl/gl_context.h"

#include "engine/base/log.h"

#define EGL_NO_X11
#include <EGL/egl.h>
#include <EGL/eglext.h>
#include <GLES3/gl3.h>
#include <cstdlib>
#include <fmt/format.h>
#include <stdexcept>
#include <string_view>

namespace {

int s_generation = 0;
// Outlives `Abandon`, so a number is not given twice: after 1 and 0 comes 2, and objects of
// context 1 do not pass for living ones.
int s_lastGeneration = 0;
bool s_software = false;

void Check(bool worked, std::string_view step) {
    if (!worked)
        throw std::runtime_error(
            fmt::format("OpenGL ES 3.0 is not available: could not {} (EGL error {:#x})", step, eglGetError()));
}

void CreateSurfaceless() {
    EGLDisplay display = eglGetPlatformDisplay(EGL_PLATFORM_SURFACELESS_MESA, nullptr, nullptr);
    if (display == EGL_NO_DISPLAY)
        display = eglGetDisplay(EGL_DEFAULT_DISPLAY);
    Check(display != EGL_NO_DISPLAY && eglInitialize(display, nullptr, nullptr), "find a driver");
    Check(eglBindAPI(EGL_OPENGL_ES_API), "select the API");
    const EGLint version[] = {EGL_CONTEXT_MAJOR_VERSION, 3, EGL_NONE};
    const EGLContext context = eglCreateContext(display, EGL_NO_CONFIG_KHR, EGL_NO_CONTEXT, version);
    Check(context != EGL_NO_CONTEXT, "create a context");
    Check(eglMakeCurrent(display, EGL_NO_SURFACE, EGL_NO_SURFACE, context), "draw without a window");
}

} // namespace

bool GlContext::IsCurrentSoftware() {
    const auto* name = reinterpret_cast<const char*>(glGetString(GL_RENDERER));
    if (!name)
        throw std::runtime_error("OpenGL ES 3.0 is not available: there is no context");
    const std::string_view renderer = name;
    return renderer.find("llvmpipe") != renderer.npos || renderer.find("softpipe") != renderer.npos;
}

void GlContext::AdoptCurrent() {
    // Throws when no context is current, and comes first so that the generation then stays as it
    // was.
    s_software = IsCurrentSoftware();
    s_generation = ++s_lastGeneration;
    // Registered after the driver's own exit handlers, so it runs first: cached assets must not call a driver that
    // left.
    std::atexit(Abandon);
}

void GlContext::Require() {
    if (s_generation != 0)
        return;
    CreateSurfaceless();
    AdoptCurrent();
}

void GlContext::Abandon() {
    s_generation = 0;
}

int GlContext::Generation() {
    return s_generation;
}

bool GlContext::IsSoftware() {
    return s_software;
}

void GlContext::LogErrors() {
    // The driver may hold several error flags and gives back one a call, so this asks until none
    // is left.
    for (GLenum error = glGetError(); error != GL_NO_ERROR; error = glGetError())
        Log::Error("OpenGL ES error {:#x}", error);
}
