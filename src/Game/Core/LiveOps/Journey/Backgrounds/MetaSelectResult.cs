namespace Core.LiveOps.Journey;

/// <summary>Whether a background can be put on the menu.</summary>
public enum MetaSelectResult
{
    Success = 0,
    Unknown = 1,
    NotOwned = 2,
    NotDownloaded = 3,
}
