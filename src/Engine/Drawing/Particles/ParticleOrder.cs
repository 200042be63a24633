namespace Engine.Drawing;

/// <summary>The order in which the particles of a system are drawn; later ones cover those before.</summary>
public enum ParticleOrder
{
    OldestFirst,
    YoungestFirst,
    FarthestFirst,
    NearestFirst,
}
