namespace Engine.Content;

/// <summary>An <see cref="AssetHandle"/> with a result.</summary>
public sealed class AssetHandle<T> : AssetHandle
{
    readonly Func<T> m_work;
    readonly Action? m_release;

    internal AssetHandle(Func<T> work, Action? release = null)
    {
        m_work = work;
        m_release = release;
    }

    /// <summary>Null until the request has succeeded, and after its release.</summary>
    public T? Result { get; private set; }

    /// <summary>The result, waited for if need be.</summary>
    public T? WaitForResult()
    {
        WaitForCompletion();
        return Result;
    }

    private protected override void Work() => Result = m_work();

    private protected override void ReleaseResult()
    {
        Result = default;
        m_release?.Invoke();
    }
}
