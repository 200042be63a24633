namespace Engine.Content;

/// <summary>Names an asset of a certain kind without loading it.</summary>
public class AssetReference<T>(string key) : AssetReference(key) where T : class
{
    internal sealed override Type AssetType => typeof(T);

    /// <summary>Begins to load the asset; the caller releases the handle.</summary>
    public AssetHandle<T> Load() => Catalogue.Load<T>(Key);
}
