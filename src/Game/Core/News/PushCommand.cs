namespace Core.News;

/// <summary>A command from support for this device.</summary>
/// <param name="ItemId">The id of the news record that carries it.</param>
public sealed record PushCommand(string ItemId, string CommandType, string Payload, long ExpiresAtEpochSeconds)
{
    public bool CanRun => PushCommandRules.CanRun(CommandType);
}
