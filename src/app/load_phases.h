#pragma once

/// The stages of start-up, in order. Every settings asset has been loaded before the first.
enum class LoadPhase {
    Registration,     ///< The save, and the managers that need nothing else.
    AfterCodeLoad,    ///< Parameters, and the modules that read their saved records.
    BeforeFirstScene, ///< The managers that are components.
    AfterFirstScene,  ///< The loading scene's components have been created.
};

/// A hook that fails is logged and the others still run, but an `AssetError` ends the start.
void RunLoadPhase(LoadPhase phase);
/// Loads the settings assets and runs the first three phases.
void RunLoadPhasesBeforeFirstScene();
