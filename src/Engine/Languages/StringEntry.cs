namespace Engine.Languages;

/// <summary>One text of a table in the selected language, with its placeholders still in it.</summary>
public readonly record struct StringEntry(string Table, string Key, string Text);
