namespace Core.Gameplay;

/// <summary>Moves granted while the offer to continue was open.</summary>
readonly record struct PendingMovesGrant(int Amount, string? GrantId, string? PurchaseGuid, string? ProductId);
