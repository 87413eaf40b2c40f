/*
 * Answers "UTC" under a virtual start, otherwise asks the C library.
 */
#include "engine/platform/time_zone.h"

#include "engine/scene/engine.h"

#include <ctime>

std::string LocalTimeZoneName() {
    if (Engine::Exists() && Engine::Get().Options().virtualStart)
        return "UTC";
    tzset();
    return tzname[0];
}
