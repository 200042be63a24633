namespace Engine.Content;

/// <summary>A parsed XML element of a content file.</summary>
sealed class ContentElement(string name, int line)
{
    public string Name { get; } = name;

    public int Line { get; } = line;

    public List<ContentAttribute> Attributes { get; } = [];

    public List<ContentElement> Children { get; } = [];

    /// <summary>The text between the tags, without the blanks around it.</summary>
    public string Text { get; set; } = "";

    public string? this[string attribute]
    {
        get
        {
            foreach (var a in Attributes)
            {
                if (a.Name == attribute) return a.Value;
            }

            return null;
        }
    }

    public override string ToString() => $"<{Name}>";
}
