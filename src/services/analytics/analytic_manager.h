#pragma once

#include "engine/scene/component.h"

inline namespace QuillLib {

/// Fans analytics events out to every handler.
class AnalyticManager : public Component {
public:
    // TODO: there are no handlers yet.
    void TrackDesignEvent(const std::string& /*eventName*/) {}
    void TrackDesignEvent(const std::string& /*eventName*/, float /*value*/) {}
};

} // namespace QuillLib
