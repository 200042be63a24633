namespace Core.LiveOps;

/// <summary>Where a feature's settings came from.</summary>
public enum LiveOpsConfigSource
{
    Defaults = 0,
    Asset = 1,
    Remote = 2,
}
