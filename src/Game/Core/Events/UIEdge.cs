namespace Core.Events;

/// <summary>The edges of the screen from which the menu's elements come in.</summary>
[Flags]
public enum UIEdge : byte
{
    None = 0,
    Top = 1,
    Bottom = 2,
    Right = 4,
    Left = 8,
    All = Top | Bottom | Right | Left,
}
