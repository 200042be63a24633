namespace Foundation.Promises;

/// <summary>Hands out the one object of each source class; it is made when it is first asked for.</summary>
public static class PromiseSourceFactory
{
    public static TSource GetOrCreate<TSource>() where TSource : PromiseSource, new() => Shared<TSource>.Instance;

    static class Shared<TSource> where TSource : PromiseSource, new()
    {
        public static readonly TSource Instance = new();
    }
}
