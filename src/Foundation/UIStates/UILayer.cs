namespace Foundation.UIStates;

/// <summary>How far in front a state belongs. The stack treats all alike; screens may ask.</summary>
public enum UILayer
{
    One = 0,
    Two = 1,
    Three = 2,
    Four = 3,
    Five = 4,
}
