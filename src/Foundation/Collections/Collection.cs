using Engine.Objects;

namespace Foundation.Collections;

/// <summary>A list as an asset, whatever it lists.</summary>
public abstract class Collection : DataAsset
{
    public abstract int Count { get; }
}
