namespace Foundation;

/// <summary>The level that the player plays next, from 1 on.</summary>
public static class PlayerLevel
{
    /// <summary>The setting that holds it, for listeners.</summary>
    public const string Key = "Int_CurrentLevel";

    public static int Value
    {
        get => Math.Max(1, Config.Get(Key, 1, ConfigFlags.Synced));
        set => Variable.Get<IntVariable>(Key).Value = value;
    }
}
