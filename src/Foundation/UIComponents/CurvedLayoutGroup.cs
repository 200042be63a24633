using System.Numerics;
using Engine.Maths;
using Engine.Objects;

namespace Foundation.UIComponents;

/// <summary>
/// Stands objects on arcs about its own place, the first ones on the innermost. An arc that isn't full spreads what it has over
/// its whole length.
/// </summary>
public sealed class CurvedLayoutGroup : Component
{
    /// <summary>In the order in which the arcs are filled. Only those that are active take part.</summary>
    [Authored] public List<SceneObject> LayoutElements { get; } = [];

    [Authored] public float InitialRadius { get; set; }

    [Authored] public float RadiusIncrementByGroup { get; set; }

    /// <summary>Degrees from the first to the last of an arc.</summary>
    [Authored] public float Angle { get; set; }

    /// <summary>Degrees by which all are turned on; without it an arc's middle lies to the right.</summary>
    [Authored] public float AngleOffset { get; set; }

    /// <summary>How many each arc takes; the last one takes the rest.</summary>
    [Authored] public List<int> ElementsPerGroup { get; } = [];

    /// <summary>Shows so many elements and hides the rest.</summary>
    public void Prepare(int count)
    {
        for (int i = 0; i < LayoutElements.Count; i++) LayoutElements[i].SetActive(i < count);
        SetPositions();
    }

    public void SetPositions()
    {
        var active = LayoutElements.FindAll(static o => o.ActiveSelf);
        int group = 0, first = 0;
        for (int i = 0; i < active.Count; i++)
        {
            while (group < ElementsPerGroup.Count - 1 && i - first >= ElementsPerGroup[group]) first += ElementsPerGroup[group++];
            int size = active.Count - first;
            if (group < ElementsPerGroup.Count - 1) size = Math.Min(size, ElementsPerGroup[group]);
            float angle = AngleOffset + (size > 1 ? ((i - first) / (size - 1f) - 0.5f) * Angle : 0);
            var (sin, cos) = MathF.SinCos(angle * Angles.ToRadians);
            active[i].LocalPosition = new Vector3(cos, sin, 0) * (InitialRadius + RadiusIncrementByGroup * group);
        }
    }
}
