namespace DorvoBrumo.Backend.Save;

/// <summary>
/// A service that declares which settings it writes with <see cref="ConfigFlags.Sync"/>: they are the player's progress, and are
/// replaced when another save is taken over.
/// </summary>
public interface ISyncedSettings
{
    IEnumerable<string> SyncedKeys { get; }
}
