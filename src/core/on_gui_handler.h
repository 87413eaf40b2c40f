#pragma once

inline namespace QuillLib {

/// Something that draws with the debug GUI whenever it says that it has something to show.
class IOnGUIHandler {
public:
    virtual ~IOnGUIHandler() = default;

    virtual bool ShouldShow() = 0;
    virtual void OnGUINoAlloc() = 0;
};

} // namespace QuillLib
