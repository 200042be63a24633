namespace AdvancedRope;

/// <summary>What to take off a rope.</summary>
public enum RopeDisconnectType
{
    Start = 0,
    End = 1,
    Both = 2,

    /// <summary>Both ends, and then the rope itself.</summary>
    Destroy = 3,
}
