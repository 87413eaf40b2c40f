/*
 * Answers with the simulated state if there is one, with the local network while no server is in
 * use, and otherwise by listing the system's network interfaces anew on each call.
 */
#include "engine/platform/network.h"

#include <atomic>
#include <ifaddrs.h>
#include <net/if.h>
#include <string_view>

namespace {

constexpr int kNotSimulated = -1;

std::atomic<bool> s_serverInUse = false;
std::atomic<int> s_simulated = kNotSimulated;

// An interface may have no address at all, so the pointer is tested before the family.
bool LeadsOutside(const ifaddrs& link) {
    return link.ifa_addr && (link.ifa_addr->sa_family == AF_INET || link.ifa_addr->sa_family == AF_INET6) &&
           (link.ifa_flags & IFF_RUNNING) && !(link.ifa_flags & IFF_LOOPBACK);
}

Reachability ProbeLinks() {
    ifaddrs* links = nullptr;
    if (getifaddrs(&links) != 0)
        return Reachability::NotReachable;
    auto best = Reachability::NotReachable;
    // A mobile link is kept only until a better one turns up: wwan0 followed by eth0 gives
    // LocalNetwork.
    for (const ifaddrs* link = links; link && best != Reachability::LocalNetwork; link = link->ifa_next) {
        if (!LeadsOutside(*link))
            continue;
        const std::string_view name = link->ifa_name;
        const bool mobile = name.starts_with("ww") || name.starts_with("rmnet");
        best = mobile ? Reachability::CarrierData : Reachability::LocalNetwork;
    }
    freeifaddrs(links);
    return best;
}

} // namespace

Reachability Network::CurrentReachability() {
    // Read once into a local, so a Simulate on another thread cannot slip kNotSimulated into the
    // cast.
    if (const int simulated = s_simulated; simulated != kNotSimulated)
        return Reachability(simulated);
    return s_serverInUse ? ProbeLinks() : Reachability::LocalNetwork;
}

void Network::SetServerInUse(bool inUse) {
    s_serverInUse = inUse;
}

void Network::Simulate(std::optional<Reachability> reachability) {
    s_simulated = reachability ? int(*reachability) : kNotSimulated;
}
