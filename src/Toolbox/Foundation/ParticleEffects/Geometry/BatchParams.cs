using Engine.Drawing;

namespace Foundation.ParticleEffects;

/// <summary>What effects must have in common to be shown by one <see cref="ParticleEffectBatchRenderer"/>.</summary>
/// <param name="Materials">For meshes. Without any, particles are drawn with just their texture.</param>
public readonly record struct BatchParams(
    Material[] Materials, Texture? Texture, bool RichVertexLayout, int SortingLayerId, int SortingOrder)
{
    public bool Equals(BatchParams other) =>
        (SortingLayerId, SortingOrder, RichVertexLayout) == (other.SortingLayerId, other.SortingOrder, other.RichVertexLayout)
        && ReferenceEquals(Texture, other.Texture) && Materials.AsSpan().SequenceEqual(other.Materials);

    public override int GetHashCode()
    {
        var hash = new HashCode();
        foreach (var material in Materials) hash.Add(material);
        hash.Add(Texture);
        hash.Add(RichVertexLayout);
        hash.Add(SortingLayerId);
        hash.Add(SortingOrder);
        return hash.ToHashCode();
    }
}
