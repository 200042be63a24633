namespace Core.Gameplay;

/// <summary>
/// The level pack this build should have. The members other than the kind are set for <see cref="ManifestPlanKind.Target"/> only.
/// </summary>
public sealed record ManifestPlan(ManifestPlanKind Kind)
{
    public string Url { get; init; } = "";

    /// <summary>SHA-256 of the file, in lower case.</summary>
    public string Sha { get; init; } = "";

    public int SizeBytes { get; init; }

    public string? Name { get; init; }
}

/// <summary>What the server's list of level packs says about this build.</summary>
public enum ManifestPlanKind
{
    /// <summary>Nothing usable: earlier decisions stay in force.</summary>
    Ignore = 0,

    /// <summary>This build's entry is damaged: the last good pack stays wanted.</summary>
    KeepLastValid = 1,

    /// <summary>No pack is wanted.</summary>
    Retire = 2,

    /// <summary>A pack is wanted.</summary>
    Target = 3,
}
