/*
 * Holds four lengths and resolves them against a container: left and right by its width, top and
 * bottom by its height. TryRead makes them from text, and Before and After give the layout the
 * distances at the upper left and lower right corners.
 */
using System.Numerics;
using Engine.Content;

namespace Foundation.FlexLayouts;

/// <summary>A distance for each side. Written in this order, or as one length for all.</summary>
public readonly record struct Edges(Length Left, Length Top, Length Right, Length Bottom) : ITextValue<Edges>
{
    public static string Expected => "lengths for left, top, right and bottom, or one for all";

    public static implicit operator Edges(Length all) => new(all, all, all, all);

    public static bool TryRead(string text, out Edges edges)
    {
        edges = default;
        string[] words = text.Split(' ', StringSplitOptions.RemoveEmptyEntries);
        var lengths = new Length[words.Length];
        for (int i = 0; i < words.Length; i++)
        {
            if (!Length.TryRead(words[i], out lengths[i])) return false;
        }

        // Two or three lengths are refused, and so is blank text, which splits into no words.
        if (lengths.Length is not (1 or 4)) return false;
        // A single length reaches all four sides through the implicit conversion.
        edges = lengths is [var left, var top, var right, var bottom] ? new Edges(left, top, right, bottom) : lengths[0];
        return true;
    }

    /// <summary>The upper left corner's distances.</summary>
    internal Vector2 Before(Vector2 containerSize) => new(Left.GetValue(containerSize.X), Top.GetValue(containerSize.Y));

    internal Vector2 After(Vector2 containerSize) => new(Right.GetValue(containerSize.X), Bottom.GetValue(containerSize.Y));
}
