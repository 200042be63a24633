using Engine.Loop;

namespace Foundation.UIStates;

/// <summary>Maps each name to its canonical asset, the first one seen, since an asset may be loaded more than once.</summary>
static class Originals<T> where T : DataAsset
{
    static readonly Dictionary<string, T> s_byName = new(32);

    static Originals() => FreshStart.Add(s_byName.Clear);

    public static T Of(T instance)
    {
        if (instance == null) throw new ArgumentNullException(nameof(instance), $"{typeof(T).Name} instance cannot be null!");
        if (instance.Name.Length == 0) return instance;
        if (s_byName.TryGetValue(instance.Name, out var original) && original != null) return original;
        return s_byName[instance.Name] = instance;
    }
}
