namespace Core.Analytics.LiveOps;

/// <summary>Identifies the live event that an analytics event is about. Any part may be missing.</summary>
/// <param name="Name">The feature.</param>
/// <param name="InstanceId">One occurrence of it.</param>
/// <param name="LobbyId">The lobby in which the player competes.</param>
/// <param name="Variant">See <see cref="LiveOpsVariants"/>.</param>
/// <param name="RunId">One attempt of the player within the occurrence.</param>
public readonly record struct LiveOpsContext(
    string? Name, string? InstanceId = null, string? LobbyId = null, string? Variant = null, string? RunId = null);
