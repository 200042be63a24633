namespace Core.Gameplay;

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
