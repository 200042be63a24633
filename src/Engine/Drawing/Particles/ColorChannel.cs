namespace Engine.Drawing;

/// <summary>One of the four numbers of a colour.</summary>
public enum ColorChannel
{
    Red,
    Green,
    Blue,
    Alpha,
}
