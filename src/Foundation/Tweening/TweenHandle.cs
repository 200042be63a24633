namespace Foundation.Tweening;

/// <summary>
/// A handle to one tween of the <see cref="TweenManager"/>. The default value refers to none. Calls on a tween that has ended do
/// nothing.
/// </summary>
public readonly record struct TweenHandle(int Index, int Version) : IDisposable
{
    public bool IsValid => TweenManager.Instance.IsValid(this);

    /// <summary>Kills the tween.</summary>
    public void Dispose() => TweenManager.Instance.Kill(this);

    public override string ToString() => $"TH({Index}, {Version})";
}
