#pragma once

#include <memory>

class ZombieInfo;

/// How a zombie's record is kept past the current call: it stays readable after the zombie has died.
using ZombiePtr = std::shared_ptr<ZombieInfo>;
