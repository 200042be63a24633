using Core.Gameplay;
using Core.UI;
using Desktop.Ads;
using Desktop.Start;
using DorvoBrumo.Ads;

namespace Driver;

/// <summary>Keeps events, offers and introductions that a script isn't about from opening popups in the middle of it.</summary>
static class FeatureCommands
{
    /// <summary>The journey has no switch, so it gets a ladder that never opens and holds only the first background.</summary>
    const string NoJourney =
        """{"journey_feature_unlock_level":1000000,"journey_milestones":[{"id":"beach","l":1,"k":1,"m":"meta_beach"}]}""";

    /// <summary>For a game with ads, whose removal is sold, though none is ever due. The built-in script knows no ads at all.</summary>
    const string NoInterstitials =
        """{"body":"var SCRIPT_CONTRACT = 1; function shouldShowInterstitial() { return { show: false }; }"}""";

    const string Introductions = "introductions";

    /// <summary>
    /// The settings that switch off what has no switch named after it. All other events and offers are found by their folder.
    /// </summary>
    static readonly Dictionary<string, (string Key, string Off)> s_ownSwitches = new()
    {
        ["interstitials"] = (AppLovinMaxService.DecisionScriptConfigKey, NoInterstitials),
        ["videos"] = (HouseAdNetwork.BehaviourKey, nameof(HouseAdBehaviour.EndsAtOnce)),
        ["journey"] = ("journey_config", NoJourney),
        ["welcome-back"] = ("welcome_back_enabled", "0"),
        ["watch-and-win-offer"] = ("ab_watchandwinoffer_enabled", "0"),
        ["dynamic-dorvo-choice-offer"] = ("buy_all_offer_config", """{"dynamic_dorvo_choice_offer_unlock_level":1000000}"""),
        ["brumo-league"] = ("ab_brumoleague_enabled", "0"),
    };

    [Command("only NAMES...", "switches off all events, offers and introductions but these, or with \"none\" all",
        BeforeStart = true)]
    static void Only(Session session, string names)
    {
        var switches = FindSwitches();
        string[] kept = [.. names.Split(' ').Except(["none"])], known = [Introductions, .. switches.Keys];
        if (kept.Except(known).FirstOrDefault() is { } unknown)
            throw new ScriptException($"There is no feature \"{unknown}\", only {string.Join(", ", known)}.");

        foreach (var (_, (key, off)) in switches.Where(feature => !kept.Contains(feature.Key)))
            SaveCommands.Set(session, key, off);
        if (kept.Contains(Introductions)) return;
        var toys = Directory.GetFiles(Path.Combine(Folders.FindContent(), "toy-kinds")).Select(Path.GetFileNameWithoutExtension);
        foreach (string? subject in Enum.GetNames<TutorialSubject>().Concat(toys))
            SaveCommands.Set(session, ObstacleTutorialController.SeenKeyPrefix + subject, "1");
    }

    /// <summary>An event or offer is a folder with a pack and a button: "dart-night" is switched by "dart_night_enabled".</summary>
    public static Dictionary<string, (string Key, string Off)> FindSwitches()
    {
        var switches = new Dictionary<string, (string, string)>(s_ownSwitches);
        foreach (string folder in Directory.GetDirectories(Path.Combine(Folders.FindContent(), "features")).Order())
        {
            string name = Path.GetFileName(folder);
            if (File.Exists(Path.Combine(folder, "pack.xml")) && File.Exists(Path.Combine(folder, "spawner.xml")))
                switches.TryAdd(name, ($"{name.Replace('-', '_')}_enabled", "0"));
        }

        return switches;
    }
}
