namespace Core.Economy;

/// <summary>Why a change didn't take place, or not all of it.</summary>
public static class ChangeReasons
{
    public const string Duplicate = "duplicate";

    /// <summary>A balance, or a number of lives, has its bounds.</summary>
    public const string Clamped = "clamped";

    /// <summary>Nobody takes such a resource now.</summary>
    public const string Unregistered = "unregistered";

    /// <summary>The reason of a whole list: the gravest, or else the first.</summary>
    public static string? Merge(string? current, string? next)
    {
        if (current == null) return next;
        if (current == Duplicate || next == Duplicate) return Duplicate;
        return current == Unregistered || next == Unregistered ? Unregistered : current;
    }
}
