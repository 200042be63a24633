namespace Engine.Physics;

/// <summary>What advances the simulation.</summary>
public enum PhysicsMode
{
    /// <summary>Steps of equal length, as many as the time asks for.</summary>
    FixedStep,

    /// <summary>One step a frame, as long as the frame.</summary>
    PerFrame,

    /// <summary>Only <see cref="Physics.Simulate"/>. The world stands still otherwise; physics callbacks go on.</summary>
    Script,
}
