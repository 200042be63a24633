namespace Engine.Content;

/// <summary>Names an asset without loading it.</summary>
public abstract class AssetReference(string key)
{
    /// <summary>The path under content/ without ending; empty if nothing was chosen.</summary>
    public string Key { get; } = key;

    /// <summary>Something was chosen. That it exists was checked when the reference was read.</summary>
    public bool IsValid => Key.Length > 0;

    internal abstract Type AssetType { get; }

    public override string ToString() => Key;
}
