namespace Foundation.SignedDistanceFields;

public static class PixelJobExtensions
{
    /// <summary>Works out that many pixels on all cores and waits for them.</summary>
    public static void Run<T>(this T job, int count) where T : struct, IPixelJob => Parallel.For(0, count, job.Execute);
}
