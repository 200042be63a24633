namespace Core.UI;

/// <summary>Covers the change from one scene to the next. There is none yet, so nothing is ever covered.</summary>
public sealed class LoadingScreen : Component
{
    public static bool IsVisible => false;

    /// <summary>The screen stays up until the hold is let go.</summary>
    public static IDisposable Hold() => new EmptyHold();

    public static Promise<bool> WaitUntilHiddenAsync() => Promise.Resolved(true);

    sealed class EmptyHold : IDisposable
    {
        public void Dispose() { }
    }
}
