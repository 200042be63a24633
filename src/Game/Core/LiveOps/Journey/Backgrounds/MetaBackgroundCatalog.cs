using System.Diagnostics.CodeAnalysis;

namespace Core.LiveOps.Journey;

/// <summary>Every background that this build knows. The ladder decides where each is won.</summary>
public sealed class MetaBackgroundCatalog : DataAsset
{
    [Authored] public List<MetaEntry> Metas { get; set; } = [];

    /// <summary>What new players start with; its artwork must ship with the game.</summary>
    [Authored] public string DefaultMetaId { get; set; } = "";

    public int MetaCount => Metas.Count;

    public int IndexOf(string? id) => string.IsNullOrEmpty(id) ? -1 : Metas.FindIndex(entry => entry.Id == id);

    public bool TryGet(string? id, [NotNullWhen(true)] out MetaEntry? entry)
    {
        entry = IndexOf(id) is >= 0 and var index ? Metas[index] : null;
        return entry != null;
    }
}
