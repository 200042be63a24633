namespace DorvoBrumo.Ads;

/// <summary>
/// Remembers in how many runs of the game a script of the server has failed. Its setting is kept, so it would be tried at every start
/// for ever; after a few, only another text or a new build of the game gets a chance.
/// </summary>
sealed class ScriptFailures(string name)
{
    const int MostRuns = 3;

    readonly string m_key = $"failed_script_{name}";

    public bool IsGivenUp(string fingerprint) => RunsOf(fingerprint) >= MostRuns;

    /// <summary>To be called once a run.</summary>
    public void Count(string fingerprint)
    {
        Config.Set(m_key, $"{MarkOf(fingerprint)} {RunsOf(fingerprint) + 1}");
        GlobalSave.SaveToDisk();
    }

    static string MarkOf(string fingerprint) => $"{fingerprint}@{BuildParameters.Instance.BuildNumber}";

    int RunsOf(string fingerprint) =>
        Config.Get(m_key, "").Split(' ') is [var mark, var runs] && mark == MarkOf(fingerprint) && int.TryParse(runs, out int count)
            ? count
            : 0;
}
