using Engine.Content;

namespace Engine.Objects;

/// <summary>A set of the 32 layers, written in content files by their names.</summary>
public readonly record struct LayerMask(int Bits) : ITextValue<LayerMask>
{
    public static string Expected => "names of layers";

    public static implicit operator LayerMask(int bits) => new(bits);

    public static implicit operator int(LayerMask mask) => mask.Bits;

    public bool Contains(int layer) => Layers.Contains(Bits, layer);

    /// <summary>Parses comma-separated names, or "all" or "none".</summary>
    public static bool TryRead(string names, out LayerMask mask)
    {
        mask = names == "all" ? Layers.All : 0;
        if (names is "all" or "none") return true;
        foreach (string name in names.Split(',', StringSplitOptions.TrimEntries))
        {
            if (!Layers.TryFind(name, out int layer)) return false;
            mask |= 1 << layer;
        }

        return true;
    }
}
