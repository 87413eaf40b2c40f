#pragma once

#include "ui_framework/views/ui_behaviour.h"

/// What last opened an offer screen. The screen's grant reports it.
enum class EFullscreenOrigin { UNKNOWN, MERCHANT, SHOP, POPUP };

/// The way out of every view that the popup scheduler may show. When the scheduler has armed it, closing hands over to
/// the chain of dynamic popups.
class FullScreenPopup : public UIBehaviour {
public:
    /// Arms the next `Hide` only.
    void CheckPopupAfterClose() { m_checkPopupAfterClose = true; }
    void Hide();

private:
    void Describe(Fields& fields) override;

    bool m_checkPopupAfterClose = false;
};
