/*
 * Builds paths in a StringBuilder, pooled when the caller wants a string; AppendPath settles the
 * separator at each joint.
 */
using System.Text;

namespace Foundation;

/// <summary>Joins parts of a path with exactly one separator between them.</summary>
public static class PathUtil
{
    public static void AppendPath(StringBuilder sb, string path)
    {
        if (sb.Length == 0)
        {
            sb.Append(path);
            return;
        }

        // An empty path is allowed only while the builder is empty, because its first character is
        // read here.
        bool endsOpen = sb[^1] == Path.DirectorySeparatorChar;
        bool startsOpen = path[0] == Path.DirectorySeparatorChar;
        if (!endsOpen && !startsOpen) sb.Append(Path.DirectorySeparatorChar);
        // With '/' as separator, "a/" and "/b" give "a/b".
        sb.Append(path, endsOpen && startsOpen ? 1 : 0, path.Length - (endsOpen && startsOpen ? 1 : 0));
    }

    public static string Combine(string s0, string s1)
    {
        var sb = StringBuilderPool.Get();
        Combine(sb, s0, s1);
        return StringBuilderPool.GetStringAndRelease(sb);
    }

    public static void Combine(StringBuilder sb, string s0, string s1)
    {
        AppendPath(sb, s0);
        AppendPath(sb, s1);
    }
}
