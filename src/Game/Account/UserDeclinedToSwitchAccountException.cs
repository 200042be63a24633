namespace DorvoBrumo.Social;

/// <summary>The player has chosen to stay with the present account.</summary>
public sealed class UserDeclinedToSwitchAccountException : Exception;
