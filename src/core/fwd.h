#pragma once

// Include this instead of declaring one of these yourself: declared outside `QuillLib` it would be another class.

inline namespace QuillLib {

class CameraHandler;
class CameraShakeProfile;
class GameParameterList;
class GameStateManager;
class GCurrency;
class GInventory;
class GItem;
class IGameParameter;
class PauseManager;
class QLevelManager;
class SkinInventory;
struct QuillLibSaveData;

enum class EGameState;

} // namespace QuillLib

struct GameSaveData;
