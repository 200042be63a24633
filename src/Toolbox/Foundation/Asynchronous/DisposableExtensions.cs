/*
 * Disposes of an object after a wait in seconds, within the returned promise.
 */
namespace Foundation.Asynchronous;

public static class DisposableExtensions
{
    public static async Promise DisposeDelayed<T>(this T obj, float delaySeconds) where T : IDisposable
    {
        await Promise.Wait(delaySeconds);
        obj.Dispose();
    }
}
