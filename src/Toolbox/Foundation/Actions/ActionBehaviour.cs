namespace Foundation;

/// <summary>One thing that an <see cref="ActionAsset"/> does.</summary>
public abstract class ActionBehaviour : DataAsset
{
    [Authored] public bool Enabled { get; set; } = true;

    public abstract void Execute();
}
