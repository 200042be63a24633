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
