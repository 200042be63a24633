namespace Engine.UI.Layout;

/// <summary>Which of the sizes that an object wants it is given.</summary>
public enum FitMode
{
    Free,
    Min,
    Preferred,
}
