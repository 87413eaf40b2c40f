#include "engine/platform/call_stack.h"

#include <cstdlib>
#include <cxxabi.h>
#include <dlfcn.h>
#include <execinfo.h>
#include <span>

namespace {

constexpr int kMaxDepth = 32;

/// Without its parameters; empty for templates and the standard library, which are only plumbing.
std::string FunctionAt(void* address) {
    Dl_info symbol{};
    if (!dladdr(address, &symbol) || !symbol.dli_sname)
        return {};
    char* demangled = abi::__cxa_demangle(symbol.dli_sname, nullptr, nullptr, nullptr);
    std::string name = demangled ? demangled : symbol.dli_sname;
    std::free(demangled);
    name.resize(std::min(name.find('('), name.size()));
    return name.find('<') == std::string::npos && !name.starts_with("std::") && !name.starts_with('_') ? name : "";
}

} // namespace

CallStack CallStack::Capture() {
    CallStack stack;
    stack.m_addresses.resize(kMaxDepth);
    stack.m_addresses.resize(size_t(backtrace(stack.m_addresses.data(), kMaxDepth)));
    return stack;
}

const std::string& CallStack::Text() const {
    if (m_text.empty() && !m_addresses.empty())
        for (void* address : std::span(m_addresses).subspan(1))
            if (const std::string name = FunctionAt(address); !name.empty())
                m_text += (m_text.empty() ? "" : "\n") + name;
    return m_text;
}
