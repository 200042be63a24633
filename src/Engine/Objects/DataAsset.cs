namespace Engine.Objects;

/// <summary>A named set of authored values, written as a file under content/ or made in memory.</summary>
public abstract class DataAsset : EngineObject
{
    /// <summary>Called once all authored fields have their values, or at once for an asset made in memory.</summary>
    public virtual void OnLoaded() { }

    public static T Create<T>(string name = "") where T : DataAsset, new()
    {
        var asset = new T { Name = name };
        asset.OnLoaded();
        return asset;
    }
}
