namespace Engine.Drawing;

/// <summary>Sets of texture coordinates.</summary>
[Flags]
public enum UvChannels
{
    None = 0,
    First = 1,
    Second = 2,
}
