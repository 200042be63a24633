using DorvoBrumo.Backend.Version;

namespace Driver;

/// <summary>Commands for the forced update of an outdated build.</summary>
static class UpdateCommands
{
    [Command("outdate REASON", "the game has to be updated, as soon as its services run; such as Server or NewerSave")]
    static void Outdate(Session session, string reason)
    {
        session.TryRunUntil(static () => ForcedUpdateService.HasInstance, 1);
        ForcedUpdateService.Instance.DebugForce(Enum.Parse<ForcedUpdateReason>(reason));
    }
}
