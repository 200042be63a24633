namespace Engine.Drawing;

/// <summary>One of the four channels of a colour.</summary>
public enum ColorChannel
{
    Red,
    Green,
    Blue,
    Alpha,
}
