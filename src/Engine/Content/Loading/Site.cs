using Engine.Objects;

namespace Engine.Content;

/// <summary>Where a value is written.</summary>
/// <param name="Own">The object from which names are looked up; none in a data asset.</param>
/// <param name="Class">The class whose field it is.</param>
readonly record struct Site(SceneObject? Own, int Line, string Class, string Field)
{
    /// <summary>For messages: "Text.color".</summary>
    public override string ToString() => $"{Class}.{AuthoredMember.ContentNameOf(Field)}";
}
