namespace Engine.Dynamics;

/// <summary>How the values of two touching materials are combined. If their rules differ, the one listed later wins.</summary>
public enum CombineRule
{
    Average,
    Minimum,
    Multiply,
    Maximum,
}
