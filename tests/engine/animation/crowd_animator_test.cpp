/*
 * Checks the animator made for crowds, which plays clips from a baked table instead of moving an
 * object for each joint. One test follows the clock of a single figure through looping, holding
 * and reuse. The other compares the table with the pose that the ordinary animator gives to real
 * joint objects.
 */
#include "engine/animation/crowd_animator.h"

#include "engine/animation/animator.h"
#include "engine/animation/animator_controller.h"
#include "engine/animation/baked_clips.h"
#include "engine/render/model.h"
#include "support/engine_test.h"

namespace {

using CrowdAnimatorTest = EngineTest;

TEST_F(CrowdAnimatorTest, LoopsWrapOthersHoldAndAReusedFigureStartsAfresh) {
    const auto zombie = Spawn(R"({"model": "zombies/normal", "CrowdAnimator": {"clips": "zombies/common"}})");
    const auto animator = zombie->GetComponent<CrowdAnimator>();
    EXPECT_EQ(zombie->ChildCount(), 0);

    const int attack = animator->FindClip("Zombie_Attack");
    animator->CrossFade(attack, 0.2f);
    animator->SetPlaySpeed(2);
    RunFrames(45);
    animator->CrossFade(attack, 0.2f);
    // Neither fading to the clip already playing nor the index -1 may restart or stop it.
    animator->CrossFade(-1, 0.2f);
    RunFrames(45);
    // Twice 45 frames at double speed make 3 seconds. The clip lasts 2.633, so it has wrapped once
    // and stands at 0.367 seconds, or about frame 11.
    EXPECT_NEAR(animator->CurrentFrame(), (3 - 2.633f) * 30, 0.01f);
    EXPECT_FALSE(animator->IsPaused());

    animator->CrossFade(animator->FindClip("Zombie_Feast"), 0.2f);
    EXPECT_FALSE(animator->IsPaused());
    RunSeconds(2);
    // This clip does not loop, so it stops at its end.
    EXPECT_TRUE(animator->IsPaused());

    zombie->SetActive(false);
    zombie->SetActive(true);
    RunFrames(30);
    EXPECT_EQ(animator->CurrentClip(), 0);
    // Half a second at normal speed gives frame 15. Had the double speed survived the reuse, it
    // would be 30.
    EXPECT_NEAR(animator->CurrentFrame(), 15, 0.01f);
}

TEST_F(CrowdAnimatorTest, BakedClipsMatchThePoseOfJointObjects) {
    const auto figure =
        Spawn(R"({"model": "zombies/boss", "animator": "zombies/common", "children": [{"name": "HandL"}]})");
    const auto model = Assets::Load<Model>("zombies/boss");
    const auto clips = Assets::Load<AnimatorController>("zombies/common");
    const BakedClips& baked = BakedClips::Get(*model, *clips);
    const int joint = model->FindJoint("HandL");

    for (const Clip& clip : clips->Clips()) {
        figure->GetComponent<Animator>()->Play(clip.name);
        figure->GetComponent<Animator>()->Update(0.5f);
        // The table holds one row per clip and moment, with a pose for each joint in it.
        const std::size_t pose = baked.Row(clips->FindClip(clip.name), 0.5f) * baked.JointCount() + joint;
        // A pose takes three vectors, the rows of a matrix whose fourth column is the shift.
        const Vec4* rows = &baked.Table()[pose * 3];
        // The 1 makes the shift count, so the products below carry the joint from its rest
        // position to its posed one.
        const Vec4 pivot(model->Joints()[joint].pivot, 1);
        const Vec3 hand(glm::dot(rows[0], pivot), glm::dot(rows[1], pivot), glm::dot(rows[2], pivot));
        EXPECT_LT(glm::distance(hand, figure->Find("Hips/Body/ArmL/ForearmL/HandL")->Position()), 1e-3f) << clip.name;
    }
}

} // namespace
