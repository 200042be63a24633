using System.Diagnostics.CodeAnalysis;
using Engine.Content;
using Engine.Drawing;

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

/// <summary>One background of the menu.</summary>
public sealed class MetaEntry
{
    /// <summary>Permanent: ladders name it, and players' saves hold it.</summary>
    [Authored] public string Id { get; set; } = "";

    /// <summary>The string key of the place's name.</summary>
    [Authored] public string NameKey { get; set; } = "";

    /// <summary>The small picture on the journey's postcard, always shipped.</summary>
    [Authored] public AssetReference<Sprite>? Thumb { get; set; }

    /// <summary>The picture that fills the window, which may have to be downloaded.</summary>
    [Authored] public AssetReference<Sprite>? Big { get; set; }

    /// <summary>The animated scenery in front of the picture, such as clouds and boats.</summary>
    [Authored] public TemplateReference? Life { get; set; }
}
