namespace Foundation.UIStates;

/// <summary>Maps each name to its canonical asset, the first one seen, since an asset may be loaded more than once.</summary>
static class Originals
{
    static readonly Dictionary<(Type Type, string Name), DataAsset> s_all = new(32);

    public static T Of<T>(T instance) where T : DataAsset
    {
        if (instance == null) throw new ArgumentNullException(nameof(instance), $"{typeof(T).Name} instance cannot be null!");
        if (instance.Name.Length == 0) return instance;
        if (s_all.TryGetValue((typeof(T), instance.Name), out var original) && original != null) return (T)original;
        s_all[(typeof(T), instance.Name)] = instance;
        return instance;
    }
}
