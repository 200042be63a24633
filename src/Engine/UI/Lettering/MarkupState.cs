using Engine.Maths;

namespace Engine.UI.Lettering;

/// <summary>What the tags read so far say about the letters that follow.</summary>
struct MarkupState
{
    public float Scale;
    public Color? Color;
    public TextGradient? Gradient;

    /// <summary>All letters stand this far apart, or 0.</summary>
    public float FixedAdvance;

    public bool IsStruck;
}
