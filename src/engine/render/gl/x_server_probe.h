#pragma once

/// Looks, before there is a window, at what would draw in one on the X server. It needs another connection to that
/// server around it, and keeps its own while it lives: a server that nobody else uses starts afresh when its last
/// client leaves, and takes no other in that moment.
class XServerProbe {
public:
    XServerProbe();
    XServerProbe(const XServerProbe&) = delete;
    XServerProbe& operator=(const XServerProbe&) = delete;
    ~XServerProbe();

    /// Whether it is the processor. False without an X server.
    bool IsSoftware() const { return m_software; }

private:
    void* m_display = nullptr;
    bool m_software = false;
};
