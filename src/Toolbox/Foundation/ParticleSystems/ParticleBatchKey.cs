using Engine.Drawing;

namespace Foundation.ParticleSystems;

/// <summary>What particle systems must have in common to be drawn together.</summary>
/// <param name="Texture">That of the effect's first sprite.</param>
/// <param name="Group">A number of the author's choice.</param>
public readonly record struct ParticleBatchKey(Material? Material, Texture? Texture, int Group);
