/*
 * Names the kinds of turret, with None for no turret.
 */
#pragma once

enum class TurretType { Bullet, Laser, None };
