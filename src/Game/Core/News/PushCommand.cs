namespace Core.News;

/// <summary>What the support asks of this device.</summary>
/// <param name="ItemId">Of the record of the news that carries it.</param>
public sealed record PushCommand(string ItemId, string CommandType, string Payload, long ExpiresAtEpochSeconds)
{
    public bool CanRun => PushCommandRules.CanRun(CommandType);
}
