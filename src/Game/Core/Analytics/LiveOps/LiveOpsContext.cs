namespace Core.Analytics.LiveOps;

/// <summary>Which run of which event something is about. Any part may be missing.</summary>
/// <param name="Name">The feature.</param>
/// <param name="InstanceId">One holding of it.</param>
/// <param name="LobbyId">With whom the player competes.</param>
/// <param name="Variant">In which form; see <see cref="LiveOpsVariants"/>.</param>
/// <param name="RunId">One try of the player within it.</param>
public readonly record struct LiveOpsContext(
    string? Name, string? InstanceId = null, string? LobbyId = null, string? Variant = null, string? RunId = null);
