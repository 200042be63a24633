namespace Core.Boosters;

/// <summary>A bomb of the barrage. None is ever thrown yet.</summary>
public sealed class BarrageBomb : Component
{
    public static void ClearAll() { }
}
