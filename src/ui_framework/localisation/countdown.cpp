#include "ui_framework/localisation/countdown.h"

#include "engine/math/math.h"
#include "ui_framework/localisation/translate_tmp.h"

#include <fmt/format.h>

namespace {

std::array<std::string, 3> Parts(TimeSpan left) {
    left = std::max(left, TimeSpan());
    const auto twoDigits = [](int number) { return fmt::format("{:02}", number); };
    return {twoDigits(Math::TruncateToInt(left.TotalHours())), twoDigits(left.Minutes()), twoDigits(left.Seconds())};
}

} // namespace

std::string QuillLib::CountdownText(TimeSpan left) {
    return fmt::format("{}", fmt::join(Parts(left), ":"));
}

void QuillLib::ShowCountdown(TranslateTMP& text, TimeSpan left, const std::string& key) {
    const auto [hours, minutes, seconds] = Parts(left);
    text.SetTextFast(key, hours, minutes, seconds);
}
