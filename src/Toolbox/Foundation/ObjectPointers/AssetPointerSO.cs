namespace Foundation;

/// <summary>The <see cref="AssetPointer"/> of the asset's own name, for content to refer to.</summary>
public sealed class AssetPointerSO : DataAsset
{
    /// <summary>Logs every set and get, as errors so that they stand out.</summary>
    [Authored] bool m_log;

    public AssetPointer Pointer => AssetPointer.GetOrCreate(Name);

    public EngineObject? Value => Pointer.Value;

    public void SetValue(EngineObject? obj)
    {
        if (m_log) Log.Error($"Setting value of {Name} to {obj}");
        Pointer.SetValue(obj);
    }

    public T GetValue<T>() where T : class
    {
        if (m_log) Log.Error($"Getting value of {Name} which is {Value}");
        return Pointer.GetValue<T>();
    }
}
