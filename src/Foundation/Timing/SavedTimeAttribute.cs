namespace Foundation.Timing;

/// <summary>
/// Marks a time that is part of the player's save, in Unix milliseconds or ticks by the machine's clock: the member of a saved
/// record, or the constant that a setting's key is or begins with. <see cref="GameClock"/> moves it along with the clock. A time by
/// the server's clock isn't marked.
/// </summary>
[AttributeUsage(AttributeTargets.Property | AttributeTargets.Field)]
public sealed class SavedTimeAttribute : Attribute;

/// <summary>The names of all marked times. A source generator lists them, since any assembly may have some.</summary>
public static class SavedTimeNames
{
    static readonly Lock s_lock = new();

    /// <summary>Both are replaced as a whole, since an assembly registers itself on the thread that uses it first.</summary>
    static volatile string[] s_keys = [];

    static volatile HashSet<string> s_members = [];

    /// <param name="names">Separated by spaces: a key ends in a colon, a member's name doesn't.</param>
    public static void Register(string names)
    {
        var all = names.Split(' ', StringSplitOptions.RemoveEmptyEntries);
        lock (s_lock)
        {
            s_keys = [.. s_keys, .. all.Where(static name => name[^1] == ':').Select(static name => name[..^1])];
            s_members = [.. s_members, .. all.Where(static name => name[^1] != ':')];
        }
    }

    /// <summary>Whether a number under that key is a time.</summary>
    /// <param name="member">Empty for a value of its own.</param>
    public static bool Contain(string key, ReadOnlySpan<char> member)
    {
        if (!member.IsEmpty) return s_members.GetAlternateLookup<ReadOnlySpan<char>>().Contains(member);
        foreach (string name in s_keys)
        {
            if (key.StartsWith(name, StringComparison.Ordinal)) return true;
        }

        return false;
    }
}
