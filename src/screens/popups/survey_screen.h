#pragma once

#include "ui_framework/views/ui_behaviour.h"

/// Two questions of three answers each, which go to the analytics. Having seen it counts as having answered.
class SurveyScreen : public UIBehaviour {
public:
    void AnswerFirstQuestion(int i);
    void AnswerSecondQuestion(int i);

private:
    void Describe(Fields& fields) override;
    void OnShow() override;

    Ref<Object> m_containerOne;
    Ref<Object> m_containerTwo;
};
