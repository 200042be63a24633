using System.Runtime.ExceptionServices;
using Engine.Content;
using Engine.Loop;

namespace Foundation.Asynchronous;

/// <summary>Wraps the engine's asynchronous operations as promises.</summary>
public static class AwaiterSupport
{
    /// <summary>Resumes before the updates of the first frame that finds the operation done.</summary>
    public static Promise<bool> ToPromise(this IOperation operation) => Promise.WaitUntil(operation, static o => o.IsDone);

    /// <summary>Brings the asset, or fails as the request did. The caller still has to release it.</summary>
    public static async Promise<T> ToPromise<T>(this AssetHandle<T> handle, CancellationToken ct = default)
    {
        if (!handle.IsValid) throw new ArgumentException($"AssetHandle<{typeof(T).Name}> is not valid");
        while (handle is { IsDone: false, IsValid: true }) await Promise.Yield(ct);
        if (!handle.IsValid) throw new ArgumentException($"AssetHandle<{typeof(T).Name}> is not valid anymore");
        if (handle.Error is { } error) ExceptionDispatchInfo.Throw(error);
        return handle.Result!;
    }
}
