using Engine.Loop;

namespace Foundation.Asynchronous;

public static class AwaiterSupport
{
    /// <summary>Goes on before the updates of the first frame that finds the operation done.</summary>
    public static Promise<bool> ToPromise(this IOperation operation) => Promise.WaitUntil(operation, static o => o.IsDone);
}
