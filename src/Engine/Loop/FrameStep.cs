namespace Engine.Loop;

/// <summary>
/// The steps of a frame, in their order. The engine's own work stands in a step at order 0; callbacks with a lower order
/// run before it, those with a higher one after it. Steps without work of their own are there for the layers above.
/// </summary>
public enum FrameStep
{
    /// <summary>Work posted to the main thread, and scene operations.</summary>
    PostedWork,

    Input,

    /// <summary>Runs as often as the physics clock asks, maybe never: callbacks at 0, simulation and contacts at 100.</summary>
    PhysicsStep,

    BeforeUpdate,
    Update,
    Routines,
    AfterUpdate,

    /// <summary>Animated values are written.</summary>
    Animation,

    LateUpdate,
    Sound,
    AfterLateUpdate,

    /// <summary>Destroyed objects are torn down, then effects advance.</summary>
    Effects,

    /// <summary>Left out in frames that nobody will see.</summary>
    Drawing,

    FrameEnd,
}
