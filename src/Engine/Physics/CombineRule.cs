namespace Engine.Physics;

/// <summary>How the values of two touching materials become one. If they differ in their rule, the later one here wins.</summary>
public enum CombineRule
{
    Average,
    Minimum,
    Multiply,
    Maximum,
}
