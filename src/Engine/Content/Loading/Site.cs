using Engine.Objects;

namespace Engine.Content;

/// <summary>The context of a value in a content file.</summary>
/// <param name="Own">The object from which names are looked up; null in a data asset.</param>
/// <param name="Class">The class whose field it is.</param>
readonly record struct Site(SceneObject? Own, int Line, string Class, string Field)
{
    /// <summary>For messages: "Text.color".</summary>
    public override string ToString() => $"{Class}.{AuthoredMember.ContentNameOf(Field)}";
}
