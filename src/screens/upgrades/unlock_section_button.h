#pragma once

#include "ui_framework/views/ui_behaviour.h"

/// A station's offer to finish its section for a video. It withdraws once enough of the price has been paid.
class UnlockSectionButton : public UIBehaviour {
public:
    void Setup(std::string sectionId) { m_sectionId = std::move(sectionId); }
    void OnClaim();

private:
    void Describe(Fields& fields) override;
    void VisibleUpdate() override;

    std::string m_sectionId;
};
