using Engine.Objects;

namespace Foundation;

/// <summary>The <see cref="AssetPointer"/> of the asset's own name, for content to refer to.</summary>
public sealed class AssetPointerSO : DataAsset
{
    public AssetPointer Pointer => AssetPointer.GetOrCreate(Name);

    public EngineObject? Value => Pointer.Value;

    public void SetValue(EngineObject? obj) => Pointer.SetValue(obj);

    public T GetValue<T>() where T : class => Pointer.GetValue<T>();
}
