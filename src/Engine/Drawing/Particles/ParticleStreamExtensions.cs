/*
 * Tells a stream's width by its place in ParticleStream, whose members must stay grouped by width.
 */
namespace Engine.Drawing;

public static class ParticleStreamExtensions
{
    /// <summary>How many numbers it is.</summary>
    public static int Width(this ParticleStream stream) => stream switch
    {
        <= ParticleStream.NextUv => 4,
        <= ParticleStream.Noise => 3,
        _ => 1,
    };
}
