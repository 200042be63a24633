using System.Text;

namespace Foundation;

/// <summary>String builders to borrow, from any thread.</summary>
public static class StringBuilderPool
{
    const int Made = 32;
    const int StartCapacity = 256;

    static readonly Stack<StringBuilder> s_free = new(Made);

    static StringBuilderPool()
    {
        for (int i = 0; i < Made; i++) s_free.Push(new StringBuilder(StartCapacity));
    }

    public static StringBuilder Get()
    {
        lock (s_free)
        {
            if (s_free.TryPop(out var builder)) return builder;
        }
        return new StringBuilder(StartCapacity);
    }

    public static void ClearAndRelease(StringBuilder builder)
    {
        builder.Clear();
        lock (s_free) s_free.Push(builder);
    }

    public static string GetStringAndRelease(StringBuilder builder)
    {
        string text = builder.ToString();
        ClearAndRelease(builder);
        return text;
    }
}
