/*
 * Records what clips do to a component: tracks write its properties, and each event method adds
 * its own name to Heard, so a test can compare the calls and their order.
 */
using System.Numerics;
using Engine.Animation;
using Engine.Drawing;
using Engine.Maths;
using Engine.Objects;

namespace Engine.Tests.Animation;

/// <summary>Has a member of each kind that clips can change, and receives animation events.</summary>
public sealed class Puppet : Component
{
    [Authored] public Vector2 Spot { get; set; }

    public Color Tint { get; set; } = Color.White;

    [Authored] public Sprite? Face { get; set; }

    public int Order { get; set; }

    public bool IsAwake { get; set; }

    public List<string> Heard { get; } = [];

    [Callable] public void Land() => Heard.Add("Land");

    [Callable] public void Jump() => Heard.Add("Jump");

    [Callable] public void Duck() => Heard.Add("Duck");

    /// <summary>
    /// Without the Callable mark, an event naming it must leave no entry in Heard.
    /// </summary>
    public void NotCallable() => Heard.Add("NotCallable");
}
