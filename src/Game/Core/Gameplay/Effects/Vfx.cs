namespace Core.Gameplay;

/// <summary>Effects that play once and go.</summary>
public static class Vfx
{
    public static void ClearAll() { }
}
