namespace Engine.Physics;

/// <summary>What a push means: spread over the coming step or at once, and whether the mass resists it.</summary>
public enum ForceMode
{
    /// <summary>A force during the coming step; heavy bodies gain less speed.</summary>
    Force,

    /// <summary>A gain of speed per second during the coming step, whatever the mass.</summary>
    Acceleration,

    /// <summary>A blow: mass times speed, at once.</summary>
    Impulse,

    /// <summary>A gain of speed at once, whatever the mass.</summary>
    VelocityChange,
}
