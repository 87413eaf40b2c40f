#pragma once

#include "engine/math/color.h"
#include "engine/scene/component.h"

class Image;
class OverFloor;
class RectTransform;
class ZombieInfo;
class ZombieSpawner;

/// An arrow on the border of the screen that points at the first living zombie of one spawner while that is out of
/// sight. It lasts for one level.
class ThreatDetectionArrow : public Component {
public:
    float arrowPadding = 0;    ///< From the border, in percent of half the width.
    float zRotationOffset = 0; ///< 0 for a picture that points right.

private:
    void Describe(Fields& fields) override;
    void OnCreate() override;
    void OnStart() override;
    void OnUpdate() override;

    void OnLeaveLevel();
    /// Drops the dead that it passes from the spawner's list.
    const ZombieInfo* FindThreat() const;
    void PointAt(Vec3 target);
    /// Out from under a button, a panel or another arrow, toward the middle of the screen.
    void StepAside();
    /// What it would cover; also `last`, if it nearly would.
    Ref<OverFloor> FindButton(const Ref<OverFloor>& last) const;

    Ref<Image> _alert;

    Ref<Image> _arrowImage;
    Ref<RectTransform> _parentRect;
    Ref<ZombieSpawner> _spawner;
    Ref<Object> _fromPositionTransform;
    Ref<OverFloor> m_button; ///< The last one that it had to stand beside.
    float _borderValue = 0;
    float bannerAdComp = 0; ///< Kept free at the bottom while a banner shows.
};

/// Makes one threat arrow for each barricade when an ordinary level starts.
class ThreatIndicatorHandler : public Component {
public:
    /// Where the arrows live; a zombie within it counts as on screen.
    const Ref<RectTransform>& ParentRect() const { return _parentRect; }

private:
    void Describe(Fields& fields) override;
    void OnCreate() override;

    void OnEnterLevel();

    Ref<ThreatDetectionArrow> m_arrowTemplate;
    Ref<RectTransform> _parentRect;
};

/// Fades the image beside it from one colour to another and back.
class ThreatDetectionArrowColorEffect : public Component {
public:
    Color startColor = Color::White();
    Color endColor = Color::Black();
    float duration = 1; ///< Of one way, in scaled seconds.
    bool loop = true;   ///< Otherwise it stops at the end colour.

private:
    void Describe(Fields& fields) override;
    void OnStart() override;
    void OnUpdate() override;

    Ref<Image> _image;
    float _timer = 0;
    bool _forward = true;
};
