using System.Numerics;
using Engine.Loop;
using Engine.Objects;

namespace Engine.UI.Events;

/// <summary>A click, which a press right after it may turn into a double click.</summary>
/// <param name="Target">What took it; it may be destroyed meanwhile.</param>
/// <param name="DoublesUntil">Until then, a press at the same place may be its second half.</param>
public readonly record struct Click(SceneObject? Target, Vector2 Place, double DoublesUntil)
{
    const double DoubleClickTime = 0.4;

    public Click(SceneObject target, Vector2 place) : this(target, place, Time.UnscaledNow + DoubleClickTime) { }

    /// <summary>A press at that place would now be one double click with it.</summary>
    /// <param name="slip">How many pixels the hand may have moved in between.</param>
    public bool IsDoubledAt(Vector2 place, int slip) => Time.UnscaledNow < DoublesUntil && Vector2.Distance(place, Place) < slip;
}
