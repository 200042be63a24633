using Engine.Loop;
using Engine.Objects;

namespace Foundation;

/// <summary>A data asset known by its name: every copy of it reaches the first one, and with it what that holds.</summary>
public abstract class UniqueScriptableObject<T> : DataAsset where T : UniqueScriptableObject<T>
{
    static readonly Dictionary<string, T> s_instances = [];

    static UniqueScriptableObject() => FreshStart.Add(s_instances.Clear);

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
