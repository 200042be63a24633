namespace Core.UI;

/// <summary>
/// Base of everything that opens, is used and closes. It is open while its object is on. Every showing ends exactly once,
/// whether the player closes it, other code disables it, or its own code throws.
/// </summary>
public class Popup : Component
{
    ReferenceCountedBlocker.Disposable m_closingHold;
    Action? m_onClosed;

    /// <summary>True from the opening until it is gone, so also while it animates out.</summary>
    public bool IsOpen { get; private set; }

    public bool IsClosing { get; private set; }

    /// <summary>Incremented on each opening. Async code checks it after a wait, with <see cref="IsStillShowing"/>.</summary>
    protected int Showing { get; private set; }

    public sealed override void OnEnable()
    {
        IsOpen = true;
        Showing++;
        Guard(OnOpen);
    }

    public sealed override void OnDisable()
    {
        if (!IsOpen) return;
        IsOpen = IsClosing = false;
        m_closingHold.Dispose();
        var onClosed = m_onClosed;
        m_onClosed = null;
        Guard(OnClosed);
        onClosed?.Invoke();
    }

    /// <summary>Opens it in front of its neighbours. One that is animating out ends that showing and begins a new one.</summary>
    public void Open()
    {
        if (IsClosing) CloseAtOnce();
        if (Owner.ActiveSelf) return;
        if (Owner.Parent != null) Owner.SiblingIndex = Owner.Parent.ChildCount - 1;
        Owner.SetActive(true);
    }

    /// <summary>Opens it and waits until it is gone.</summary>
    public Promise ShowAsync() => ShowAsync(null);

    /// <summary>Animates it out; until it is gone nothing can be touched.</summary>
    [Callable]
    public void Close()
    {
        if (!IsOpen || IsClosing) return;
        if (Owner.TryGet(out AnimationGroup? group)) group.AnimateOut();
        else CloseAtOnce();
    }

    /// <summary>
    /// Without animation, which is a cut to the player's eye. For one that can't be seen, or that opens again at once.
    /// </summary>
    public void CloseAtOnce() => Owner.SetActive(false);

    /// <summary>Fills the popup. If this throws, the popup closes.</summary>
    protected virtual void OnOpen() { }

    /// <summary>Called once for each <see cref="OnOpen"/>, however the showing ended.</summary>
    protected virtual void OnClosed() { }

    protected bool IsStillShowing(int showing) => IsOpen && !IsClosing && Showing == showing;

    /// <summary>Runs a step of the popup. If it throws, that is logged and the popup closes instead of being stuck.</summary>
    protected void Guard(Action step)
    {
        try { step(); }
        catch (Exception exception) { Fail(exception, Showing); }
    }

    /// <inheritdoc cref="Guard"/>
    protected void RunGuarded(Func<Promise> step) => RunGuardedAsync(step).Forget();

    /// <param name="onClosed">Called the moment this showing ends, before a next one can begin.</param>
    private protected async Promise ShowAsync(Action? onClosed)
    {
        if (IsClosing) CloseAtOnce();
        bool isOver = false;
        m_onClosed += onClosed + (() => isOver = true);
        Open();

        // Resuming outside the deactivation callback lets the caller reopen the popup at once.
        while (!isOver && this != null && Owner.ActiveSelf) await Promise.YieldBeforeLateUpdate();
    }

    async Promise RunGuardedAsync(Func<Promise> step)
    {
        int showing = Showing;
        try { await step(); }
        catch (Exception exception) { Fail(exception, showing); }
    }

    void Fail(Exception exception, int showing)
    {
        Log.Exception(exception, this);
        if (IsOpen && Showing == showing) CloseAfterFailureAsync(showing).Forget();
    }

    /// <summary>Not at once, since the failure may come in the middle of the object's activation.</summary>
    async Promise CloseAfterFailureAsync(int showing)
    {
        await Promise.YieldBeforeLateUpdate();
        if (IsOpen && Showing == showing) CloseAtOnce();
    }

    [Callable]
    void OnAnimationGroupOutStart()
    {
        if (!IsOpen || IsClosing || !Owner.IsActive) return;
        IsClosing = true;
        m_closingHold = UIInputBlocker.Instance.Block();
    }

    /// <summary>Where motion takes no time, this comes before the start.</summary>
    [Callable]
    void OnAnimationGroupOutCompleted() => CloseAtOnce();
}
