namespace Engine.Drawing;

/// <summary>What a camera does to its viewport before it draws.</summary>
public enum ClearFlags
{
    /// <summary>Fills it with the scene's sky, or the background colour if there is none.</summary>
    Sky,

    Color,

    /// <summary>Keeps the picture and draws in front of it.</summary>
    Depth,

    Nothing,
}
