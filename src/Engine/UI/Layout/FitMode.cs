namespace Engine.UI.Layout;

/// <summary>Which of an object's layout sizes a fitter applies.</summary>
public enum FitMode
{
    Free,
    Min,
    Preferred,
}
