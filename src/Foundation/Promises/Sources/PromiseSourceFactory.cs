namespace Foundation.Promises;

/// <summary>Returns the singleton of each source class, created on first use.</summary>
public static class PromiseSourceFactory
{
    public static TSource GetOrCreate<TSource>() where TSource : PromiseSource, new() => Shared<TSource>.Instance;

    static class Shared<TSource> where TSource : PromiseSource, new()
    {
        public static readonly TSource Instance = new();
    }
}
