namespace Core.Analytics.LiveOps;

/// <inheritdoc/>
public sealed class LiveOpsParams : EventParameterBag<LiveOpsParams>;
