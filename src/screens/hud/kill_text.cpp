#include "screens/hud/kill_text.h"

#include "combat/zombies/crowd_controller.h"
#include "combat/zombies/zombie_info.h"
#include "core/shortcuts.h"
#include "engine/assets/fields.h"
#include "engine/base/time.h"
#include "engine/canvas/text.h"
#include "engine/math/random.h"
#include "ui_framework/localisation/i18n.h"
#include "world/traps/trap.h"

REGISTER_COMPONENT(KillText);

namespace {

/// A burst is over when it has had no kill for this long.
constexpr float kBurstGap = 0.3f;

} // namespace

void KillText::KillTextMessage::Describe(Fields& fields) {
    fields.Optional("m_color", m_color);
    fields.Required("m_key", m_key);
}

void KillText::OnKill(ZombieInfo& /*zombie*/, const Ref<IZombieKiller>& killer) {
    if (!dynamic_cast<ZombieInfo*>(killer.Get()) && !dynamic_cast<Trap*>(killer.Get()))
        return;
    Owner().SetActive(true);
    ++m_nextKillCount;
    m_nextValidateTime = Time::Now() + kBurstGap;
}

KillText::Category KillText::CategoryOf(int kills) {
    if (kills >= 20)
        return Category::High;
    if (kills >= 13)
        return Category::Medium;
    return kills >= 5 ? Category::Low : Category::None;
}

void KillText::Describe(Fields& fields) {
    fields.Required("m_text", m_text);
    fields.Required("m_lowKillTexts", m_lowKillTexts);
    fields.Required("m_mediumKillTexts", m_mediumKillTexts);
    fields.Required("m_highKillTexts", m_highKillTexts);
}

void KillText::OnLoaded() {
    if (m_lowKillTexts.empty() || m_mediumKillTexts.empty() || m_highKillTexts.empty())
        throw AssetError("each list of kill texts needs at least one");
}

void KillText::OnStart() {
    Owner().SetSiblingIndex(std::numeric_limits<int>::max());
    const auto fade = [this](float alpha) { m_text->SetAlpha(alpha); };
    m_textAnimKill = Tween::Sequence(this)
                         .Append(Tween::Scale(Owner(), 1, 0.3f).From(0))
                         .Join(Tween::Value(this, 0, 1, 0.3f, fade))
                         .AppendInterval(0.5f)
                         .Append(Tween::Value(this, 1, 0, 1.2f, fade))
                         .OnComplete([this] { m_lastTextCategory = Category::None; })
                         .Pause();
    Shortcuts::Get<CrowdController>()->OnZombieKilledEvent.Add(this, &KillText::OnKill);
    Owner().SetActive(false);
}

void KillText::OnLateUpdate() {
    const Category category = CategoryOf(m_nextKillCount);
    // Too few kills stay counted, so that later ones add to them.
    if (category == Category::None || Time::Now() <= m_nextValidateTime)
        return;
    m_nextKillCount = 0;
    if (category > m_lastTextCategory)
        ShowBanner(category);
}

void KillText::ShowBanner(Category category) {
    const std::vector<KillTextMessage>& messages = category == Category::High     ? m_highKillTexts
                                                   : category == Category::Medium ? m_mediumKillTexts
                                                                                  : m_lowKillTexts;
    const KillTextMessage& message = messages[Random::Range(0, static_cast<int>(messages.size()))];
    m_lastTextCategory = category;
    m_textAnimKill.Restart();
    m_text->SetColor(message.m_color);
    m_text->SetText(I18n::GetString(message.m_key));
}
