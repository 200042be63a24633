namespace Foundation.Tweening;

/// <summary>
/// Names one tween of the <see cref="TweenManager"/> and notices when that has ended. The default value names none. Whatever is
/// asked of a tween that has ended does nothing.
/// </summary>
public readonly record struct TweenHandle(int Index, int Version) : IDisposable
{
    public bool IsValid => TweenManager.Instance.IsValid(this);

    /// <summary>Kills the tween.</summary>
    public void Dispose() => TweenManager.Instance.Kill(this);

    public override string ToString() => $"TH({Index}, {Version})";
}
