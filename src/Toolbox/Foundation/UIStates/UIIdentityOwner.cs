using Foundation.Rendering;
using Foundation.Tweening;

namespace Foundation.UIStates;

/// <summary>A screen or popup that states show and hide.</summary>
public sealed class UIIdentityOwner : Component
{
    FPSRequestHandle m_fpsRequestHandle;

    /// <summary>Version of the latest show or hide request; an older request stops when it has changed.</summary>
    int m_version;

    object? m_view;

    [Authored] public UIIdentity IdentityAsset { get; set; } = null!;

    /// <summary>The nearest one on or below the object unless another is named.</summary>
    [Authored] public AnimationGroup? AnimationGroup { get; set; }

    /// <summary>The frame rate requested while the screen is shown; null if empty.</summary>
    [Authored] public FPSMode? FPSMode { get; set; }

    /// <summary>Begins before the screen is told that it is shown.</summary>
    public BeforeShowDelegate? OnBeforeShowPromise { get; set; }

    public event Action? OnBeforeShow;

    public event Action? OnShow;

    public event Action? OnHide;

    /// <summary>The visibility requested last; its animation may still be running.</summary>
    public bool IsVisible { get; private set; }

    public override void OnCreate()
    {
        if (AnimationGroup == null) AnimationGroup = Owner.GetBelow<AnimationGroup>(includeInactive: true);
    }

    public override void OnEnable() => UpdateOwner();

    public override void OnDestroy() => m_fpsRequestHandle.Dispose();

    /// <summary>Makes this the screen that its identity stands for.</summary>
    public void UpdateOwner()
    {
        if (IdentityAsset != null) IdentityAsset.Owner = this;
    }

    /// <summary>The screen's controller, for code that has only the screen.</summary>
    public void SetView(object? view) => m_view = view;

    public object? GetActiveViewObject() => m_view;

    /// <summary>Shows or hides the screen with its animations and ends when they have.</summary>
    /// <param name="identity">The one that this screen stands for.</param>
    /// <param name="visible">Whether it is to be seen.</param>
    /// <param name="release">Destroys a hidden screen if its identity wants that.</param>
    public async Promise SetVisibility(UIIdentity identity, bool visible, bool release)
    {
        if (IdentityAsset == null || identity.Original != IdentityAsset.Original)
        {
            Log.Exception(new InvalidOperationException($"Identity {identity.Name} is not owned by {Owner.Name}"), this);
            return;
        }

        if (visible == IsVisible)
        {
            if (!visible) TryReleaseNow(identity, release);
            return;
        }

        IsVisible = visible;
        int version = ++m_version;
        RequestFrameRate(visible);
        if (visible) Owner.SetActive(true);
        if (AnimationGroup != null)
        {
            AnimationGroup.Animate(visible);
            await AnimationGroup.WaitAsync();
            if (version != m_version) return;
            if (this == null)
            {
                LogSilently($"Identity owner destroyed after awaiting animation: ({identity.Name}) ({visible})");
                return;
            }
        }

        if (!visible) TryReleaseNow(identity, release);
    }

    /// <summary>Puts the screen away without any animation.</summary>
    public void TryReleaseNow(UIIdentity identity, bool release)
    {
        if (this == null)
        {
            LogSilently($"Identity owner already destroyed: ({identity.Name})");
            return;
        }

        Owner.SetActive(false);
        if (!release || identity.ReleaseOnHide == ReleaseMode.DoNotReleaseOnHide) return;
        Log.Message($"Releasing {identity.Name}", Owner);
        Owner.Destroy();
        identity.Owner = null;
        identity.LoadHandle = null;
    }

    /// <summary>A listener that throws doesn't keep the others from being called.</summary>
    internal void InvokeCallbacks(bool visible)
    {
        if (visible)
        {
            Invoke(() => OnBeforeShowPromise?.Invoke().Forget(), "Error invoking before show promise");
            Invoke(OnBeforeShow, "Error invoking before show callback");
            Invoke(OnShow, "Error invoking show callback");
        }
        else
        {
            Invoke(OnHide, "Error invoking hide callback");
        }
    }

    static void Invoke(Action? listeners, string error)
    {
        foreach (var listener in Delegate.EnumerateInvocationList(listeners))
        {
            try { listener(); }
            catch (Exception exception) { Log.Exception(new InvalidOperationException($"[UIStateManager] {error}", exception)); }
        }
    }

    static void LogSilently(string message) => Log.Exception(new InvalidOperationException(message).SetSilent());

    void RequestFrameRate(bool visible)
    {
        if (!visible) m_fpsRequestHandle.Dispose();
        else if (FPSMode is { } mode && !m_fpsRequestHandle.IsValid)
            m_fpsRequestHandle = AdaptiveFPSService.Instance.AddFPSRequester(this, mode);
    }
}

/// <summary>Work that starts right before a screen is shown. It isn't awaited.</summary>
public delegate Promise BeforeShowDelegate();
