namespace Core.LiveOps;

/// <summary>The file pack.xml of an event or offer. Without one the feature never shows.</summary>
public sealed class EventAssetPack : DataAsset
{
    [Authored] public string FeatureKey { get; set; } = "";

    /// <summary>The feature's folder, such as "features/dart-night".</summary>
    [Authored] public string AssetLabel { get; set; } = "";

    /// <summary>The pack is fetched ahead of need from the level before this one on.</summary>
    [Authored] public int DownloadStartLevel { get; set; }
}
