namespace Foundation;

/// <summary>The id that the apps of one maker share on a phone, and how far it reaches. Asked again until it is final.</summary>
public readonly record struct AppSetAnswer(string? Id, string? Scope, bool IsFinal)
{
    /// <summary>The machine has no such id.</summary>
    public static readonly AppSetAnswer None = new(null, null, IsFinal: true);
}
