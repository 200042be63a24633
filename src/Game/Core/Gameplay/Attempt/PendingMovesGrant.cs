namespace Core.Gameplay;

/// <summary>Moves that came while the player was offered to go on.</summary>
readonly record struct PendingMovesGrant(int Amount, string? GrantId, string? PurchaseGuid, string? ProductId);
