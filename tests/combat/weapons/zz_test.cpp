#include "bench/allocation_count.cpp"
#include "combat/projectiles/bullet_provider.h"
#include "engine/render/rendering.h"
#include "support/weapon_test.h"
#include "world/drones/drone.h"
using Zz = WeaponTest;
TEST_F(Zz, Alloc) {
    auto z = AddZombie({0,0,40});
    for (auto type : {WeaponType::RIFLE, WeaponType::SHOTGUN, WeaponType::MINIGUN, WeaponType::CROSSBOW}) {
        auto w = Equip(type);
        for (int i=0;i<60;++i){ Fire(w,z); RunFrames(6);} RunSeconds(2);
        auto a=AllocationCount(); RunFrames(360); auto idle=AllocationCount()-a; std::int64_t fire=0;
        a=AllocationCount();
        for (int i=0;i<60;++i){ auto b=AllocationCount(); Fire(w,z); fire+=AllocationCount()-b; RunFrames(6);}
        fmt::print(stderr,"{} idle {} frames {} fire {}\n", EnumName(type), idle, AllocationCount()-a-fire, fire);
    }
    FAIL();
}
TEST_F(Zz, Pic) {
    Player().Teleport({0,0,-2}); RunSeconds(2);
    std::vector<ZombiePtr> zs; for (Vec3 p : {Vec3(0,0,2),Vec3(2,0,3),Vec3(-2,0,3),Vec3(-3,0,0)}) zs.push_back(AddZombie(p-kField));
    auto t=Mount("tesla"); t->WeaponObject().SetPosition({-1.5f,2,-2}); RunFrames(2);
    t->ShootNPC(zs[0],1); RunFrames(3); Rendering::SaveFrame("/tmp/wshots/t1.png"); RunFrames(7); Rendering::SaveFrame("/tmp/wshots/t2.png"); RunSeconds(1);
    auto f=Mount("freezer"); f->WeaponObject().SetPosition({1.5f,1.5f,-2}); f->WeaponObject().AddComponent<Drone>(); f->ApplyDroneLevelStats(3);
    for (int i=0;i<4;++i){f->ShootNPC(zs[0],1); RunSeconds(0.15);} Rendering::SaveFrame("/tmp/wshots/t3.png"); RunSeconds(1.5);
    Fire(Equip(WeaponType::KATANA), zs[0]);
    for (int k=0;k<2;++k){ (void)RunUntil([&]{return Wound(zs[0])>1.5f+1.5f*k;},0); RunSeconds(k?1.13:0.47); Rendering::SaveFrame(fmt::format("/tmp/wshots/t{}.png",4+2*k)); RunSeconds(0.1);Rendering::SaveFrame(fmt::format("/tmp/wshots/t{}.png",5+2*k));RunSeconds(0.1);}
}
