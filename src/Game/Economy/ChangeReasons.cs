namespace Core.Economy;

/// <summary>Why a change didn't take place, or not all of it.</summary>
public static class ChangeReasons
{
    /// <summary>The grant was paid before, under the same id.</summary>
    public const string Duplicate = "duplicate";

    /// <summary>The player has it already, and can't have it twice.</summary>
    public const string Owned = "owned";

    /// <summary>The amount was cut to the limits of a balance or of the lives.</summary>
    public const string Clamped = "clamped";

    /// <summary>No handler is registered for the resource.</summary>
    public const string Unregistered = "unregistered";

    /// <summary>Combines the reasons of a list of changes: the most severe one, or else the first.</summary>
    public static string? Merge(string? current, string? next)
    {
        if (current == null) return next;
        if (current == Duplicate || next == Duplicate) return Duplicate;
        return current == Unregistered || next == Unregistered ? Unregistered : current;
    }
}
