using Engine.Maths;

namespace Engine.UI.Lettering;

/// <summary>The style that the tags parsed so far give to the following characters.</summary>
struct MarkupState
{
    public float Scale;
    public Color? Color;
    public TextGradient? Gradient;

    /// <summary>All letters stand this far apart, or 0.</summary>
    public float FixedAdvance;

    public bool IsStruck;
}
