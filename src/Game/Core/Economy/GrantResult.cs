namespace Core.Economy;

/// <summary>The result of a grant.</summary>
/// <param name="Applied">The player got all of it.</param>
/// <param name="AppliedReason">Why not: one of <see cref="ChangeReasons"/>, or a reason of the applier's own.</param>
/// <param name="GrantId">The id under which it counts as paid.</param>
/// <param name="Emitted">An analytics event was sent.</param>
public readonly record struct GrantResult(bool Applied, string? AppliedReason, string? GrantId, bool Emitted)
{
    /// <summary>There was nothing to grant.</summary>
    public static GrantResult Nothing => default;
}
