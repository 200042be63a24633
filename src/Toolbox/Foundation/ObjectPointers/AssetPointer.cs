namespace Foundation;

/// <summary>A name under which one scene makes an object available to others.</summary>
public sealed class AssetPointer
{
    static readonly Dictionary<string, AssetPointer> s_pointerMap = new(32);

    /// <summary>The fallback while no runtime object is set.</summary>
    [Authored] EngineObject? m_asset;

    [Authored] string m_name = "";

    /// <summary>Reads as missing once the object's scene has ended.</summary>
    public EngineObject? Value { get; private set; }

    public static AssetPointer GetOrCreate(string name) =>
        s_pointerMap.TryGetValue(name, out var pointer) ? pointer : s_pointerMap[name] = new AssetPointer { m_name = name };

    public void SetValue(EngineObject? obj) => Value = obj;

    public T GetValue<T>() where T : class
    {
        var value = Value != null ? Value : m_asset;
        if (value == null) throw new InvalidOperationException($"Value is null ({m_name})");
        return value as T
            ?? throw new InvalidCastException($"Value is not {typeof(T).FullName}. ({value.GetType().FullName}) ({m_name})");
    }
}
