namespace Core.Economy;

/// <summary>What became of a price.</summary>
/// <param name="Success">The player could pay and did.</param>
/// <param name="Applied">All of it was taken; an applier may take less.</param>
/// <param name="AppliedReason">Why not.</param>
/// <param name="GrantId">Ties the price to what was granted for it.</param>
public readonly record struct SpendResult(bool Success, bool Applied, string? AppliedReason, string? GrantId)
{
    public static SpendResult NothingToPay => new(Success: true, Applied: true, null, null);

    public static SpendResult Failed => default;
}
