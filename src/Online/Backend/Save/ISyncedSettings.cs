namespace DorvoBrumo.Backend.Save;

/// <summary>
/// A service that declares which settings it writes with <see cref="ConfigFlags.Sync"/>: they are the player's progress, and are
/// replaced when another save is taken over. Events begin and end by themselves, so a change of these alone doesn't count as
/// played: what a player gains there is listed elsewhere, such as coins.
/// </summary>
public interface ISyncedSettings
{
    IEnumerable<string> SyncedKeys { get; }
}
