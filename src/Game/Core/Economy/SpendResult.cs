namespace Core.Economy;

/// <summary>The result of a spend.</summary>
/// <param name="Success">The player could pay and did.</param>
/// <param name="Applied">All of it was taken; an applier may take less.</param>
/// <param name="AppliedReason">Why not.</param>
/// <param name="GrantId">Links the spend to the grant that it paid for.</param>
public readonly record struct SpendResult(bool Success, bool Applied, string? AppliedReason, string? GrantId)
{
    public static SpendResult NothingToPay => new(Success: true, Applied: true, null, null);

    public static SpendResult Failed => default;
}
