using Engine.Objects;
using Foundation.Rendering;
using Foundation.Tweening;

namespace Foundation.UIStates;

/// <summary>A screen or popup that states show and hide.</summary>
public sealed class UIIdentityOwner : Component
{
    FPSRequestHandle m_fpsRequest;

    /// <summary>Counts the wishes, so that only the last one is carried through.</summary>
    int m_version;

    [Authored] public UIIdentity IdentityAsset { get; set; } = null!;

    /// <summary>The nearest one on or below the object unless another is named.</summary>
    [Authored] public AnimationGroup? AnimationGroup { get; set; }

    /// <summary>How smoothly the game runs while the screen is shown; no wish of its own if nothing is given.</summary>
    [Authored] public FPSMode? FPSMode { get; set; }

    public event Action? OnBeforeShow;

    public event Action? OnShow;

    public event Action? OnHide;

    /// <summary>The last wish, though it may still be on its way.</summary>
    public bool IsVisible { get; private set; }

    public override void OnCreate()
    {
        if (AnimationGroup == null) AnimationGroup = Owner.GetBelow<AnimationGroup>(includeInactive: true);
    }

    public override void OnEnable() => UpdateOwner();

    /// <summary>Makes this the screen that its identity stands for.</summary>
    public void UpdateOwner()
    {
        if (IdentityAsset != null) IdentityAsset.Owner = this;
    }

    /// <summary>Shows or hides the screen with its animations and ends when they have.</summary>
    /// <param name="release">Destroys a hidden screen if its identity wants that.</param>
    public async Promise SetVisibility(bool visible, bool release = false)
    {
        if (visible == IsVisible)
        {
            if (!visible) PutAway(release);
            return;
        }

        IsVisible = visible;
        int version = ++m_version;
        m_fpsRequest.Dispose();
        m_fpsRequest = visible && FPSMode is { } mode && AdaptiveFPSService.HasInstance
            ? AdaptiveFPSService.Instance.AddFPSRequester(this, mode)
            : default;
        if (visible) Owner.SetActive(true);
        if (AnimationGroup != null)
        {
            AnimationGroup.Animate(visible);
            await AnimationGroup.WaitAsync();
            if (version != m_version || this == null) return;
        }

        if (!visible) PutAway(release);
    }

    internal void TellShown()
    {
        Tell(OnBeforeShow, "before show");
        Tell(OnShow, "show");
    }

    internal void TellHidden() => Tell(OnHide, "hide");

    void PutAway(bool release)
    {
        Owner.SetActive(false);
        if (!release || IdentityAsset.ReleaseOnHide == ReleaseMode.DoNotReleaseOnHide) return;
        IdentityAsset.Owner = null;
        Owner.Destroy();
    }

    void Tell(Action? listeners, string what)
    {
        foreach (var listener in Delegate.EnumerateInvocationList(listeners))
        {
            try { listener(); }
            catch (Exception exception) { Log.Exception(new InvalidOperationException($"Error invoking {what} callback", exception), this); }
        }
    }
}
