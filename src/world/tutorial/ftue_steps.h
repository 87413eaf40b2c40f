#pragma once

#include "engine/async/routine.h"
#include "engine/math/math.h"

#include <string>

// What the tutorial waits for. A routine awaits a step, which is then asked once a frame. Most steps are also over
// once their tag is in the save, which is how a restarted tutorial gets back to where it was.

/// Something that a new player has yet to do.
class FTUEStep {
public:
    explicit FTUEStep(std::string tag = {}) : m_tag(std::move(tag)) {}
    virtual ~FTUEStep() = default;

    virtual bool keepWaiting() const = 0;
    Wait operator co_await() const {
        return While([this] { return keepWaiting(); });
    }

protected:
    bool IsTagSaved() const;

private:
    std::string m_tag;
};

class WaitForScenarioEnd : public FTUEStep {
public:
    bool keepWaiting() const override;
};

/// Until the player is a metre from where the step began.
class WaitForMovement : public FTUEStep {
public:
    explicit WaitForMovement(std::string tag);
    bool keepWaiting() const override;

private:
    Vec3 m_startPosition;
};

class WaitForGameStart : public FTUEStep {
public:
    using FTUEStep::FTUEStep;
    bool keepWaiting() const override;
};

class WaitForLobby : public FTUEStep {
public:
    using FTUEStep::FTUEStep;
    bool keepWaiting() const override;
};

class WaitForMoney : public FTUEStep {
public:
    WaitForMoney(int moneyRequired, std::string tag) : FTUEStep(std::move(tag)), m_moneyRequired(moneyRequired) {}
    bool keepWaiting() const override;

private:
    int m_moneyRequired;
};

/// The section's record decides; the tag only counts while there is none.
class WaitForSectionUnlock : public FTUEStep {
public:
    WaitForSectionUnlock(std::string sectionId, std::string tag)
        : FTUEStep(std::move(tag)), m_sectionId(std::move(sectionId)) {}
    bool keepWaiting() const override;

private:
    std::string m_sectionId;
};

class WaitForEnterShop : public FTUEStep {
public:
    WaitForEnterShop(std::string viewName, std::string tag)
        : FTUEStep(std::move(tag)), m_viewName(std::move(viewName)) {}
    bool keepWaiting() const override;

private:
    std::string m_viewName;
};

/// Until damage or fire rate has been upgraded.
class WaitForWeaponGlobalUpgrade : public FTUEStep {
public:
    using FTUEStep::FTUEStep;
    bool keepWaiting() const override;
};

/// Until the weapon screen's own tutorial has ended. Unlike the others, it never ends while its tag is saved.
class WaitForFirstWeaponUpgrade : public FTUEStep {
public:
    using FTUEStep::FTUEStep;
    bool keepWaiting() const override;
};

class WaitForRepair : public FTUEStep {
public:
    using FTUEStep::FTUEStep;
    bool keepWaiting() const override;
};

class WaitForWeaponHolderReached : public FTUEStep {
public:
    using FTUEStep::FTUEStep;
    bool keepWaiting() const override;
};
