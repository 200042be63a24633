using Core.Analytics;
using Core.UI;

namespace Core.LiveOps;

/// <summary>Opens a feature's screen by itself, and waits until it is gone.</summary>
public abstract class AutoShowSequence<T> : FeatureSequence<T> where T : Service<T>, ILiveOpsFeature
{
    public sealed override IReadOnlyList<ScreenSlot> Opens => [Screen];

    protected abstract FeatureScreen Screen { get; }

    protected sealed override bool CanShow => !Screen.IsShown;

    protected virtual OpenCause Cause => OpenCause.Auto;

    /// <summary>False ends the flow without a screen.</summary>
    protected virtual bool OnOpening() => true;

    protected virtual void OnOpened() { }

    /// <summary>Called however the screen was closed.</summary>
    protected virtual void OnClosed() { }

    protected sealed override async Promise RunAsync()
    {
        if (Screen.Ensure() == null || !OnOpening() || !Screen.Show(true, Cause)) return;
        OnOpened();
        try { await WaitWhileShownAsync(Screen); }
        finally { OnClosed(); }
    }
}
