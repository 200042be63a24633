using System.Text;

namespace Foundation;

/// <summary>A thread-safe pool of string builders.</summary>
public static class StringBuilderPool
{
    const int Made = 32;
    const int StartCapacity = 256;

    static StringBuilderPool() => Pool<StringBuilder>.Initialize(static () => new StringBuilder(StartCapacity), Made);

    public static StringBuilder Get() => Pool<StringBuilder>.Shared.Get();

    public static void ClearAndRelease(StringBuilder sb)
    {
        sb.Clear();
        Pool<StringBuilder>.Shared.Release(sb);
    }

    public static string GetStringAndRelease(StringBuilder sb)
    {
        string text = sb.ToString();
        ClearAndRelease(sb);
        return text;
    }
}
