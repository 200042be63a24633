namespace Foundation;

/// <summary>
/// Moments at which a killed program leaves another state on disk than before. Tests listen, and start the game on each of them.
/// </summary>
static class KillPoints
{
    /// <summary>A record was written, or the save's values were copied, which its worker may write from now on.</summary>
    public static event Action? Reached;

    /// <summary>The caller relies on the save being on disk.</summary>
    public static event Action? SaveAwaited;

    public static void Reach() => Reached?.Invoke();

    public static void AwaitSave() => SaveAwaited?.Invoke();
}
