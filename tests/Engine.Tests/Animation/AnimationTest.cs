using Engine.Animation;
using Engine.Objects;
using Engine.Tests.Content;

namespace Engine.Tests.Animation;

/// <summary>Base of tests that write clips and controllers, and play them on a puppet with a part named Hand.</summary>
public abstract class AnimationTest : ContentTest
{
    protected void WriteClip(string name, string inside, string attributes = "") =>
        Write($"{name}.xml", $"<AnimationClip {attributes}>{inside}</AnimationClip>");

    /// <summary>A clip that moves the object along x, one unit a second.</summary>
    protected void WriteWalk(string name, float from, string attributes = "") =>
        WriteClip(name, $"""<Tracks><Track field="position.x" curve="straight 0 {from}, 1 {from + 1}"/></Tracks>""", attributes);

    protected T Stage<T>(string attributes, string inside = "") where T : AnimationPlayer
    {
        Open($"""
            <Object name="Hero"><Puppet/><{typeof(T).Name} {attributes}>{inside}</{typeof(T).Name}><Object name="Body">
              <Object name="Hand"><Puppet/></Object></Object></Object>
            """);
        return The<T>();
    }

    protected static Puppet PuppetOf(Component component, string? part = null) =>
        (part != null ? component.Owner.FindBelow(part)! : component.Owner).Get<Puppet>()!;
}
