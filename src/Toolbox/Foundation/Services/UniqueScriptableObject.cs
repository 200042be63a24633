namespace Foundation;

/// <summary>A data asset identified by its name: all copies resolve to the first one, and so share its state.</summary>
public abstract class UniqueScriptableObject<T> : DataAsset where T : UniqueScriptableObject<T>
{
    static readonly Dictionary<string, T> s_instances = [];

    public T Original => GetInstance(Name);

    public static T GetInstance(string name) =>
        s_instances.TryGetValue(name, out var instance)
            ? instance
            : throw new KeyNotFoundException($"No instance of {typeof(T).Name} found with name '{name}'.");

    public override void OnLoaded()
    {
        if (!s_instances.TryGetValue(Name, out var first) || first == null) s_instances[Name] = (T)this;
    }
}
