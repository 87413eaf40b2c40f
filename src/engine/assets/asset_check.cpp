#include "engine/assets/asset_check.h"

#include "engine/assets/asset_store.h"

AssetCheck::AssetCheck() {
    for (std::string& name : Assets::List("")) {
        if (name.starts_with("scenes/") || name.starts_with("settings/"))
            Assets::Check(name);
        else
            m_left.push_back(std::move(name));
    }
}

void AssetCheck::Continue(const std::function<bool()>& hasTime) {
    // From the back, where the worlds are: each takes more than a frame, so they had best be done early.
    while (!m_left.empty()) {
        Assets::Check(m_left.back());
        m_left.pop_back();
        if (!hasTime())
            return;
    }
}
