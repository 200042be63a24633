namespace Engine.UI.Layout;

/// <summary>The direction that a layout deals with; also the index of a vector's component.</summary>
public enum Axis
{
    Horizontal,
    Vertical,
}
