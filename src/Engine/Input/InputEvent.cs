using System.Numerics;

namespace Engine.Input;

/// <summary>One input event, reported by the window or a test. Positions are pixels from the lower left.</summary>
public readonly record struct InputEvent(
    InputKind Kind, int Id = Touch.MouseId, Vector2 Position = default, Key Key = Key.None, string Text = "");
