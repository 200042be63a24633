using System.Numerics;
using System.Runtime.CompilerServices;
using Engine.Maths;

namespace Engine.Drawing;

/// <summary>The point lights of one frame. Only the brightest are kept.</summary>
struct PointLights
{
    public const int Most = 8;

    /// <summary>Places in the world, and how far the lights reach.</summary>
    public Slots Places;

    public Slots Colors;

    public int Count { get; private set; }

    public void Add(Vector3 place, float range, Color color, float intensity)
    {
        float strength = range * intensity;
        if (strength <= 0) return;
        int slot = Count;
        if (Count == Most)
        {
            slot = 0;
            for (int i = 1; i < Most; i++)
            {
                if (StrengthOf(i) < StrengthOf(slot)) slot = i;
            }

            if (StrengthOf(slot) >= strength) return;
        }
        else
        {
            Count++;
        }

        Places[slot] = new Vector4(place, range);
        Colors[slot] = new Vector4(color.ToLinear() * intensity, intensity);
    }

    float StrengthOf(int slot) => Places[slot].W * Colors[slot].W;

    [InlineArray(Most)]
    public struct Slots
    {
        Vector4 m_first;
    }
}
