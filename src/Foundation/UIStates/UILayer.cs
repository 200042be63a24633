namespace Foundation.UIStates;

/// <summary>A state's layer. The stack ignores it; screens can query it.</summary>
public enum UILayer
{
    One = 0,
    Two = 1,
    Three = 2,
    Four = 3,
    Five = 4,
}
