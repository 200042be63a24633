using System.Numerics;

namespace Engine.Input;

/// <summary>A finger, or the mouse while its button is down, in pixels from the lower left corner of the window.</summary>
public readonly record struct Touch(int Id, TouchPhase Phase, Vector2 Position, Vector2 Delta)
{
    /// <summary>The mouse counts as a touch of this number.</summary>
    public const int MouseId = -1;
}
