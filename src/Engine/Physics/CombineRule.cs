namespace Engine.Physics;

/// <summary>How the values of two touching materials become one. If they ask for different rules, the later one here wins.</summary>
public enum CombineRule
{
    Average,
    Minimum,
    Multiply,
    Maximum,
}
