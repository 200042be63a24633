namespace Core.Gameplay;

/// <summary>The end of a boat at which a wake begins.</summary>
public enum WakeEnd
{
    Leading = 0,
    Trailing = 1,
}
