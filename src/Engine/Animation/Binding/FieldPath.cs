namespace Engine.Animation;

/// <summary>The path of an animated field: "position", "position.y", "Image.color" or "Image.color.a".</summary>
/// <param name="Component">The component's name in content files; null for a member of the object itself.</param>
/// <param name="Number">The index of the vector's or colour's element; -1 for all.</param>
readonly record struct FieldPath(string? Component, string Member, int Number)
{
    public static FieldPath Parse(string text)
    {
        string? component = null;
        int dot = text.IndexOf('.');
        if (dot > 0 && char.IsUpper(text[0])) (component, text) = (text[..dot], text[(dot + 1)..]);

        int number = -1;
        if (text.Length > 2 && text[^2] == '.')
        {
            number = Math.Max("xyzw".IndexOf(text[^1]), "rgba".IndexOf(text[^1]));
            if (number >= 0) text = text[..^2];
        }

        return new FieldPath(component, text, number);
    }
}
