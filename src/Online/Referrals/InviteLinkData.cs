namespace DorvoBrumo.Referrals;

/// <summary>A link that this player can send, and what it was made of.</summary>
public sealed record InviteLinkData(
    string InviteLink, string ReferrerPlayerId, string InviterTalvenId, string Channel, string ReferralId,
    string? InviterAppsflyerId);
