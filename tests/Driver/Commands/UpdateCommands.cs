using DorvoBrumo.Backend.Version;
using DorvoBrumo.Support;
using Engine.Content;

namespace Driver;

/// <summary>Commands for the forced update of an outdated build.</summary>
static class UpdateCommands
{
    [Command("store ADDRESS", "the game has this page in a store")]
    static void Store(Session session, string address) => Assets.Load<PublicAddresses>("PublicAddresses").StorePage = address;

    [Command("outdate REASON", "the game has to be updated, as soon as its services run; such as Server or NewerSave")]
    static void Outdate(Session session, string reason)
    {
        session.TryRunUntil(static () => ForcedUpdateService.HasInstance, 1);
        ForcedUpdateService.Instance.DebugForce(Enum.Parse<ForcedUpdateReason>(reason));
    }
}
