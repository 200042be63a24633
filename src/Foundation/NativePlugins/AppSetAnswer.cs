namespace Foundation;

/// <summary>The app set id, which one developer's apps share on a phone, and its scope. Polled until it is final.</summary>
public readonly record struct AppSetAnswer(string? Id, string? Scope, bool IsFinal)
{
    /// <summary>The machine has no such id.</summary>
    public static readonly AppSetAnswer None = new(null, null, IsFinal: true);
}
