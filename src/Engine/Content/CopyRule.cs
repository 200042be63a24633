namespace Engine.Content;

/// <summary>How a value of a declared type is copied when cloning; null if the copy can share it.</summary>
static class CopyRule<T>
{
    public static readonly Func<T, CloneMap, T>? Apply = CopyRules.For(typeof(T)) as Func<T, CloneMap, T>;
}
