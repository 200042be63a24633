using Engine.Content;
using Engine.Drawing;
using Engine.Maths;
using Engine.Objects;

namespace Engine.Animation;

/// <summary>Animates one member by a curve, a gradient or a sequence of sprites.</summary>
sealed class Track : ISelfCheck
{
    FieldPath? m_path;

    /// <summary>The name or path of an object below the animated one; empty for that object itself.</summary>
    [Authored] public string Target { get; private set; } = "";

    /// <summary>
    /// "position", "rotation", "scale" or "active" of the object, or a component's member, such as "Image.color";
    /// with ".x", ".a" and the like for a single number of it.
    /// </summary>
    [Authored] public string Field { get; private set; } = "";

    public FieldPath Path => m_path ??= FieldPath.Parse(Field);

    /// <summary>Over seconds. Sets all numbers of the member, or picks from <see cref="Sprites"/> by place in the list.</summary>
    [Authored] public Curve? Curve { get; private set; }

    /// <summary>Without a curve all show for the same time.</summary>
    [Authored] public List<Sprite> Sprites { get; private set; } = [];

    public bool IsUsable => Curve != null || Sprites.Count > 0;

    public void Sample(float time, float length, Span<float> numbers)
    {
        if (Sprites.Count > 0)
        {
            float place = Curve != null ? Curve.Evaluate(time) : length > 0 ? time / length * Sprites.Count : 0;

            // Times a little short of a key still mean that key.
            numbers[0] = Math.Clamp(MathF.Floor(place + 1e-4f), 0, Sprites.Count - 1);
        }
        else numbers.Fill(Curve!.Evaluate(time));
    }

    /// <summary>
    /// The object whose member the track animates, or the component on it; null, with a description of what was looked for, if
    /// there is none.
    /// </summary>
    public EngineObject? FindTarget(SceneObject root, out string mistake)
    {
        mistake = "";
        var o = Target.Length == 0 ? root : ObjectSearch.Below(root, Target, typeof(SceneObject)) as SceneObject;
        if (o == null)
        {
            mistake = $"there is no object \"{Target}\" below {root.Name}{Suggestion.For(Target, ObjectSearch.NamesBelow(root))}";
            return null;
        }

        if (Path.Component == null) return o;
        foreach (var type in ContentTypes.Find(Path.Component, typeof(Component)))
        {
            var found = ObjectSearch.Take(o, type) as Component;
            if (found != null) return found;
        }

        mistake = $"{o.Name} has no {Path.Component}.";
        return null;
    }

    /// <summary>Why the track can't animate a member; empty if it can.</summary>
    public string DescribeMismatch(AnimatedMember member)
    {
        if (Path.Number >= member.Count) return "it has no such number.";
        if (Sprites.Count > 0) return member is AnimatedSprite ? "" : "it is no sprite.";
        return member is AnimatedSprite ? "it needs sprites." : "";
    }

    void ISelfCheck.FindMistakes(Action<string> report)
    {
        if (!IsUsable) report($"The track of {this} needs a curve or sprites.");
    }

    public override string ToString() => Target.Length > 0 ? $"{Target}: {Field}" : Field;
}
