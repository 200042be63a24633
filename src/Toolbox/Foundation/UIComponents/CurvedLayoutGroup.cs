using System.Numerics;
using Engine.Maths;

namespace Foundation.UIComponents;

/// <summary>
/// Arranges objects on arcs around its own position, filling the innermost first. An arc that isn't full spreads its objects over
/// its whole length.
/// </summary>
public sealed class CurvedLayoutGroup : Component
{
    Config? m_authored;

    /// <summary>In the order in which the arcs are filled. Only those that are active take part.</summary>
    [Authored] public List<SceneObject> LayoutElements { get; } = [];

    [Authored] public float InitialRadius { get; set; }

    [Authored] public float RadiusIncrementByGroup { get; set; }

    /// <summary>Degrees from the first to the last of an arc.</summary>
    [Authored] public float Angle { get; set; }

    /// <summary>Degrees by which all are turned on; without it an arc's middle lies to the right.</summary>
    [Authored] public float AngleOffset { get; set; }

    /// <summary>How many children each arc takes. The rest continue along the first.</summary>
    [Authored] public int[] ElementsPerGroup { get; set; } = [];

    Config Present
    {
        get => new(InitialRadius, RadiusIncrementByGroup, Angle, AngleOffset, ElementsPerGroup);
        set => (InitialRadius, RadiusIncrementByGroup, Angle, AngleOffset, ElementsPerGroup) = value;
    }

    /// <summary>Shows that many elements and hides the rest.</summary>
    public void Prepare(int rewardCount)
    {
        for (int i = 0; i < LayoutElements.Count; i++) LayoutElements[i].SetActive(i < rewardCount);
        SetPositions();
    }

    public void SetPositions()
    {
        var active = LayoutElements.FindAll(static o => o.ActiveSelf);
        for (int i = 0; i < active.Count; i++)
            active[i].LocalPosition = GetPosition(GetRadius(GetGroupIndex(i)), GetAngle(i, active.Count) + AngleOffset);
    }

    /// <summary>Until <see cref="ResetConfig"/>. What is 0 or missing stays as it is.</summary>
    public void OverrideConfig(
        float initialRadius, float radiusIncrementByGroup, float angle, float angleOffset, int[]? elementsPerGroup)
    {
        m_authored ??= Present;
        if (initialRadius != 0) InitialRadius = initialRadius;
        if (radiusIncrementByGroup != 0) RadiusIncrementByGroup = radiusIncrementByGroup;
        if (angle != 0) Angle = angle;
        if (angleOffset != 0) AngleOffset = angleOffset;
        if (elementsPerGroup != null) ElementsPerGroup = elementsPerGroup;
    }

    public void ResetConfig() => Present = m_authored ?? Present;

    public float GetRadius(int groupIndex) => InitialRadius + RadiusIncrementByGroup * groupIndex;

    public int GetGroupIndex(int elementIndex) => FindGroup(elementIndex).Index;

    /// <summary>Degrees from the middle of the element's arc.</summary>
    public float GetAngle(int elementIndex, int totalElementCount)
    {
        var (group, first) = FindGroup(elementIndex);
        int size = Math.Min(ElementsPerGroup[group], totalElementCount - first);
        return size == 1 ? 0 : ((elementIndex - first) / (size - 1f) - 0.5f) * Angle;
    }

    public static Vector3 GetPosition(float radius, float angle)
    {
        var (sin, cos) = MathF.SinCos(angle * Angles.ToRadians);
        return new Vector3(cos, sin, 0) * radius;
    }

    (int Index, int FirstElement) FindGroup(int elementIndex)
    {
        int first = 0;
        for (int i = 0; i < ElementsPerGroup.Length; i++)
        {
            if (elementIndex < first + ElementsPerGroup[i]) return (i, first);
            first += ElementsPerGroup[i];
        }

        return (0, 0);
    }

    sealed record Config(
        float InitialRadius, float RadiusIncrementByGroup, float Angle, float AngleOffset, int[] ElementsPerGroup);
}
