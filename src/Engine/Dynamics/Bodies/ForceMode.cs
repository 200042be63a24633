namespace Engine.Dynamics;

/// <summary>How a force is applied: over the coming step or at once, and with or without regard to mass.</summary>
public enum ForceMode
{
    /// <summary>A force during the coming step; heavy bodies gain less speed.</summary>
    Force,

    /// <summary>A gain of speed per second during the coming step, whatever the mass.</summary>
    Acceleration,

    /// <summary>An impulse: mass times speed, at once.</summary>
    Impulse,

    /// <summary>A gain of speed at once, whatever the mass.</summary>
    VelocityChange,
}
