namespace Foundation.Collections;

/// <summary>The non-generic base of list assets.</summary>
public abstract class Collection : DataAsset
{
    public abstract int Count { get; }
}
