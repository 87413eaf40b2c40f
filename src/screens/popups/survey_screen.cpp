#include "screens/popups/survey_screen.h"

#include "core/save/game_save_data.h"
#include "core/shortcuts.h"
#include "engine/assets/fields.h"
#include "services/analytics/analytic_manager.h"

REGISTER_COMPONENT(SurveyScreen);

namespace {

constexpr std::array kFirstAnswers = {"BaseBuilding", "Exploring", "CharacterUpgrade"};
constexpr std::array kSecondAnswers = {"BaseElements", "GameModes", "HeroesSkill"};

} // namespace

void SurveyScreen::Describe(Fields& fields) {
    fields.Required("m_containerOne", m_containerOne);
    fields.Required("m_containerTwo", m_containerTwo);
    fields.Operation("AnswerFirstQuestion", this, &SurveyScreen::AnswerFirstQuestion);
    fields.Operation("AnswerSecondQuestion", this, &SurveyScreen::AnswerSecondQuestion);
}

void SurveyScreen::OnShow() {
    Shortcuts::SaveData().ShownSurvey = true;
    m_containerOne->SetActive(true);
    m_containerTwo->SetActive(false);
}

void SurveyScreen::AnswerFirstQuestion(int i) {
    Shortcuts::Get<AnalyticManager>()->TrackDesignEvent(fmt::format("Survey:Question1:{}", kFirstAnswers.at(i)));
}

void SurveyScreen::AnswerSecondQuestion(int i) {
    Shortcuts::Get<AnalyticManager>()->TrackDesignEvent(fmt::format("Survey:Question2:{}", kSecondAnswers.at(i)));
}
